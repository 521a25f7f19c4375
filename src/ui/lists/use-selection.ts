import { computed, ref, watch, type Ref } from 'vue'

/** The ticked ones among `rows`. A row that leaves them loses its tick, so that nothing unseen is paid or deleted. */
export function useSelection<Row>(rows: Readonly<Ref<readonly Row[]>>, keyOf: (row: Row) => string) {
  const keys = ref(new Set<string>())
  const isSelected = (row: Row) => keys.value.has(keyOf(row))
  const picked = computed(() => rows.value.filter(isSelected))
  const allSelected = computed(() => rows.value.length > 0 && picked.value.length === rows.value.length)
  const select = (chosen: readonly Row[]) => void (keys.value = new Set(chosen.map(keyOf)))
  watch(rows, () => keys.value.size > 0 && select(picked.value))

  return {
    picked,
    allSelected,
    isSelected,
    select,
    toggle: (row: Row) => void (keys.value.delete(keyOf(row)) || keys.value.add(keyOf(row))),
    toggleAll: () => select(allSelected.value ? [] : rows.value),
    clear: () => select([]),
  }
}
