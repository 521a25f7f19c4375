/** The schools that can be bound to a merchant. The list is kept for five minutes, over all openings of the sheet. */
import { computed, ref, shallowRef } from 'vue'
import { appEventBus } from '@/base/event-bus'
import { firstText, isRecord, toList } from '@/base/fields'
import { invalidateStaleMediaForRecord } from '@/media/cache/prefetch'
import { showToast } from '@/phone/layers/feedback'
import {
  fetchAdminInstitutions,
  setAdminInstitutionMerchant,
  type InstitutionAdminItem,
} from '@/records/institutions/institution-calls'
import { wordsOf } from '@/ui/use-action'

const KEPT_MS = 300_000

const schools = shallowRef<readonly InstitutionAdminItem[]>([])
let loadedAt = 0

export function forgetBindList(): void {
  loadedAt = 0
}
appEventBus.on('institutions_list_changed', forgetBindList)

export function schoolNames({ id, listCard, editSeed, content, draft, pending, published }: InstitutionAdminItem) {
  const card = [listCard, editSeed, content, draft, pending, published].find(isRecord)
  const [zh, en] = [firstText(card, 'nameZh'), firstText(card, 'nameEn', 'name')]
  return { primary: zh || en || (id ? `机构 #${id}` : '未命名机构'), secondary: zh && en }
}

export function matchesSchool(school: InstitutionAdminItem, keyword: string): boolean {
  const { primary, secondary } = schoolNames(school)
  const texts = [primary, secondary, school.id, school.merchantUid ?? '']
  return texts.some(text => String(text).toLowerCase().includes(keyword.trim().toLowerCase()))
}

/** Call it before each change: by the kept list, a school that somebody else has got meanwhile would be taken from them. */
async function fetchSchools(): Promise<void> {
  const { list } = await fetchAdminInstitutions({ lite: true, purpose: 'bind' })
  invalidateStaleMediaForRecord(list)
  schools.value = toList(list)
  loadedAt = Date.now()
}

export function useBindList(uid: () => number) {
  const isLoading = ref(false)
  const bound = computed(() => schools.value.filter(({ merchantUid }) => Number(merchantUid) === uid()))
  let running = Promise.resolve()

  /** Never rejects. */
  function load(): Promise<void> {
    if (isLoading.value || (schools.value.length && Date.now() - loadedAt < KEPT_MS)) return running
    schools.value = []
    isLoading.value = true
    running = fetchSchools()
      .catch(error => showToast(wordsOf(error) || '机构列表加载失败'))
      .finally(() => (isLoading.value = false))
    return running
  }

  async function setMerchant(id: number, merchantUid: number | null): Promise<void> {
    await setAdminInstitutionMerchant(id, merchantUid)
    schools.value = schools.value.map(school => (school.id === id ? { ...school, merchantUid } : school))
  }

  async function unbindAll(): Promise<void> {
    await fetchSchools()
    for (const { id } of bound.value) await setMerchant(id, null)
  }

  return { schools, bound, isLoading, load, fetchSchools, setMerchant, unbindAll }
}
