import { computed, ref } from 'vue'
import { errorCodeOf } from '@/api/api-error'
import { toRecord } from '@/base/fields'
import { localText, t, type MessageKey } from '@/locale/lookup'
import { serviceOffer } from '@/model/enrollment/offers'
import { mayManageHubKind } from '@/model/hub/hub-fields'
import { createBlankHubItem } from '@/model/hub/hub-items'
import { formatCourseScheduleRow } from '@/model/hub/sports-class-texts'
import { getHubSubMeta, hubPublishTitle, SPORTS_CLASS } from '@/model/hub/hub-tables'
import { showDialog, showToast } from '@/phone/layers/feedback'
import { onPageLoad, usePage, usePageTimers } from '@/phone/pages'
import { dropRejectedHubChanges, fetchAdminHubItem, saveAdminHubItem } from '@/records/hub/hub-calls'
import { isAdmin, isSportSupervisor, isSupervisor } from '@/session/current-role'
import { getCurrentUser } from '@/session/session-store'
import { backOrToMineTab } from '@/shell/tabs/back-or-mine'
import { useOfferedEdits } from '@/ui/forms/kept/use-offered-edits'
import { useStaffPage } from '@/ui/staff/use-staff-page'
import { useAction } from '@/ui/use-action'
import { useLoader } from '@/ui/use-loader'
import type { HubEditor } from './editor-context'
import { buildPayload, hasMisspeltPrice, toForm } from './hub-form'
import { classTimeRefusal, toScheduleRow } from './swim/class-edits'

const LEAVE_AFTER_MS = 600
const LEAVE_AFTER_FAILED_LOAD_MS = 800

type SaveWords = Record<'button' | 'busy' | 'done', MessageKey>

const SAVE: SaveWords = { button: 'common.save', busy: 'common.saving', done: 'common.saved' }
const PUBLISH: SaveWords = {
  button: 'instEdit.publishBtnPublish',
  busy: 'instEdit.publishBtnPublishing',
  done: 'instEdit.published',
}
const SUBMIT: SaveWords = {
  button: 'instEdit.submitBtnSubmitReview',
  busy: 'common.submitting',
  done: 'instEdit.submittedForReview',
}
const SUBMIT_UPDATE: SaveWords = { ...SUBMIT, done: 'hubEdit.updateSubmitted' }

/** Lets staff in, fills the form and saves it. */
export function useHubEditPage({ form, classTimes }: HubEditor) {
  const { laterOnTop } = usePageTimers()
  const { scroller, look } = usePage()
  const keptEdits = useOfferedEdits(form)
  let query = { id: '', module: '', sub: '' }
  onPageLoad(({ id = '', module = '', sub = '' }) => (query = { id, module, sub }))

  const {
    data: stored,
    isLoading,
    load,
  } = useLoader(async () => (query.id ? fetchAdminHubItem(query.id) : createBlankHubItem(query.module, query.sub)), {
    onLoaded: item =>
      keptEdits.fill(`hub_edit_${item.id ?? `${item.module}:${item.sub_category}`}`, toForm(item, isAdmin())),
  })

  function entryRefusal(): MessageKey | undefined {
    if (!mayManageHubKind(getCurrentUser()?.role, query.module, query.sub)) {
      return isSupervisor() ? 'hubEdit.onlyInternationalSchools' : 'hubEdit.onlySport'
    }
    return query.module && query.sub ? undefined : 'hubEdit.wrongLink'
  }

  function pageTitle(): string {
    const { id, module, sub } = query
    if (sub === SPORTS_CLASS) return localText([hubPublishTitle(module, sub), 'Publish to home'])
    const { label, labelEn } = getHubSubMeta(sub)
    return `${localText([label, labelEn])} · ${t(id ? 'hubEdit.editing' : 'hubEdit.creating')}`
  }

  async function enter(): Promise<void> {
    if (stored.value || isLoading.value) return
    const refusal = entryRefusal()
    if (refusal) {
      showToast(t(refusal))
      return void laterOnTop(backOrToMineTab, LEAVE_AFTER_MS)
    }
    look.title = pageTitle
    if (!(await load())) laterOnTop(backOrToMineTab, LEAVE_AFTER_FAILED_LOAD_MS)
  }

  useStaffPage({ onActivated: enter })

  const { act, busy: saving } = useAction()
  /** Until the page has gone, a second tap would create the item again. */
  const isSaved = ref(false)
  const isOnline = () => stored.value?.status === 'online'

  /** What this save does. The publish button of a fitness class needs no status to be chosen. */
  const words = computed(() => {
    const { status, has_pending } = stored.value ?? {}
    const goesOnline = form.value.sub_category === SPORTS_CLASS || form.value.status === 'online'
    const isWaiting = has_pending || status === 'pending'
    if (isAdmin()) return goesOnline && (isWaiting || form.value.sub_category === SPORTS_CLASS) ? PUBLISH : SAVE
    if (isOnline()) return SUBMIT_UPDATE
    return goesOnline || status === 'offline' ? SUBMIT : SAVE
  })

  function saveRefusal(): MessageKey | undefined {
    if (!form.value.title.trim()) return 'hubEdit.titleMissing'
    if (!form.value.cover_image) return 'hubEdit.coverMissing'
    if (hasMisspeltPrice(form.value)) return 'hubEdit.priceMisspelt'
    const isInReview = isSportSupervisor() && isOnline() && stored.value?.has_pending
    return isInReview ? 'hubEdit.changeWaits' : undefined
  }

  async function takeNewer(): Promise<void> {
    const newer = await fetchAdminHubItem(query.id)
    stored.value = newer
    keptEdits.takeNewer(toForm(newer, isAdmin()))
  }

  /** When somebody else was faster, their changes come into the form, and the refusal tells whose they are. */
  async function send(isSecondTry?: boolean): Promise<void> {
    try {
      await saveAdminHubItem({ ...buildPayload(form.value, isAdmin()), revision: stored.value?.revision })
    } catch (error) {
      if (errorCodeOf(error) !== 'NEWER_VERSION') throw error
      await takeNewer()
      // It may have been this form, by renaming the region of the item.
      if (isSecondTry || toRecord(toRecord(error).body).isOwnChange !== true) throw error
      await send(true)
    }
  }

  const dropRejected = () =>
    act(() => dropRejectedHubChanges(stored.value!).then(takeNewer), {
      confirm: {
        title: t('hubEdit.discardChanges'),
        text: t('hubEdit.discardRefusedText'),
        confirmText: t('hubEdit.discardButton'),
        isHarmful: true,
      },
    })

  /** A class time that was entered without its own "confirm" is not left behind unasked. */
  async function settleClassTime(): Promise<boolean> {
    if (!classTimes.isUnconfirmed()) return true
    const { draft } = classTimes.entry
    const refusal = classTimeRefusal(draft)
    const isSure = await showDialog({
      title: t('hubEdit.classTimeNotConfirmed'),
      text: refusal || formatCourseScheduleRow(toScheduleRow(draft)),
      confirmText: t(refusal ? 'hubEdit.leaveItOut' : 'hubEdit.addIt'),
      cancelText: t('hubEdit.back'),
    })
    if (isSure && !refusal) classTimes.confirm()
    return isSure
  }

  /** A price in words is fine, but whoever has typed a sum should know when nobody can pay it. */
  async function settlePrice(): Promise<boolean> {
    const price = form.value.price_text.trim()
    if (!price || price === stored.value?.price_text || serviceOffer(form.value).ok) return true
    return showDialog({
      title: t('hubEdit.noFixedPrice'),
      text: t('hubEdit.priceNotPayableText', { price }),
      confirmText: t('hubEdit.saveAnyway'),
      cancelText: t('hubEdit.back'),
    })
  }

  async function save(): Promise<void> {
    const refusal = saveRefusal()
    if (refusal) {
      // Title, cover and status stand there.
      scroller.value?.scrollTo({ top: 0 })
      return showToast(t(refusal))
    }
    if (!(await settleClassTime()) || !(await settlePrice())) return
    const failed = t('common.saveFailed')
    if (!(await act(send, { failed, toast: { duration: 3500 } }))) return
    isSaved.value = true
    keptEdits.markSaved(form.value)
    showToast(t(words.value.done), { icon: 'success' })
    laterOnTop(backOrToMineTab, LEAVE_AFTER_MS)
  }

  return {
    stored,
    dropRejected,
    maySave: computed(() => !saving.value && !isSaved.value),
    saveText: computed(() => t(words.value[saving.value ? 'busy' : 'button'])),
    save,
    keptEdits,
  }
}
