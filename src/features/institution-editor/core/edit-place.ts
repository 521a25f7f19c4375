/** Which tab is open, and where in the form this phone last edited the school. */
import { ref } from 'vue'
import { toText } from '@/base/fields'
import { storage } from '@/phone/storage/storage'
import { readStoredRecord } from '@/records/stored-record'

export type EditTab = 'home' | 'detail'

/** The ids of the form's sections, each with its tab. */
const TAB_OF_ANCHOR = {
  'edit-anchor-home': 'home',
  'edit-anchor-home-address': 'home',
  'edit-anchor-bh': 'home',
  'edit-anchor-enrollment': 'home',
  'edit-anchor-gallery': 'detail',
  'edit-anchor-intro': 'detail',
  'edit-anchor-inst-intro': 'detail',
  'edit-anchor-cert': 'detail',
  'edit-anchor-teachers': 'detail',
  'edit-anchor-teaching-materials': 'detail',
} as const satisfies Record<string, EditTab>

export type EditAnchor = keyof typeof TAB_OF_ANCHOR

export function createEditPlace(id: number) {
  const key = `inst_edit_last_${id}`
  const editTab = ref<EditTab>('home')
  const facultyEditTab = ref<'teachers' | 'materials'>('teachers')
  let hasPickedTab = false

  function openFacultyTabOf(anchor: string): void {
    if (anchor === 'edit-anchor-teachers') facultyEditTab.value = 'teachers'
    if (anchor === 'edit-anchor-teaching-materials') facultyEditTab.value = 'materials'
  }

  /** The tabs under which this section stands. */
  function openTabsOf(anchor: EditAnchor): void {
    editTab.value = TAB_OF_ANCHOR[anchor]
    openFacultyTabOf(anchor)
  }

  function markEdit(anchor: EditAnchor): void {
    if (!id) return
    openFacultyTabOf(anchor)
    storage.set(key, JSON.stringify({ tab: TAB_OF_ANCHOR[anchor], anchor, ts: Date.now() }))
  }

  function switchEditTab(tab: EditTab): void {
    hasPickedTab = true
    editTab.value = tab
    markEdit(tab === 'home' ? 'edit-anchor-home' : 'edit-anchor-gallery')
  }

  /** Opens the tab of the last edit, unless one was picked on this page. Gives the anchor to scroll to, or "". */
  function restoreLastEditTab(): string {
    if (hasPickedTab) return ''
    const stored = readStoredRecord(key)
    if (stored.tab === 'home') editTab.value = 'home'
    // Earlier versions called the detail tab "cover".
    if (stored.tab === 'detail' || stored.tab === 'cover') editTab.value = 'detail'
    const anchor = toText(stored.anchor)
    openFacultyTabOf(anchor)
    return Object.hasOwn(TAB_OF_ANCHOR, anchor) ? anchor : ''
  }

  return { editTab, facultyEditTab, openTabsOf, markEdit, switchEditTab, restoreLastEditTab }
}
