import { watch } from 'vue'
import { showToast } from '@/phone/layers/feedback'
import { useDragSort } from '@/ui/lists/use-drag-sort'
import type { PresetEditor } from './use-preset-editor'

/** Sorts the categories, or the items of one. A drag and manage mode exclude each other. */
export function usePresetDrag(editor: PresetEditor, toast: string, move: (from: number, to: number) => void) {
  const drag = useDragSort({
    axis: 'y',
    canDrag: () => !editor.isManaging,
    onMove(from, to) {
      move(from, to)
      showToast(toast, { duration: 700 })
    },
  })
  watch(() => drag.isActive, editor.setDragging)
  return drag
}
