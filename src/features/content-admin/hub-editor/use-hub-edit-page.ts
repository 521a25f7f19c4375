import { computed, ref } from 'vue'
import { errorCodeOf } from '@/api/api-error'
import { toRecord } from '@/base/fields'
import type { MessagePair } from '@/locale/family'
import { localText, t } from '@/locale/lookup'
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

type SaveWords = Record<'button' | 'busy' | 'done', MessagePair>

const SAVE: SaveWords = { button: ['保存', 'Save'], busy: ['保存中…', 'Saving…'], done: ['已保存', 'Saved'] }
const PUBLISH: SaveWords = {
  button: ['发布', 'Publish'],
  busy: ['发布中…', 'Publishing…'],
  done: ['已发布', 'Published'],
}
const SUBMIT: SaveWords = {
  button: ['提交审核', 'Submit for review'],
  busy: ['提交中…', 'Submitting…'],
  done: ['已提交审核', 'Submitted for review'],
}
const SUBMIT_UPDATE: SaveWords = { ...SUBMIT, done: ['已提交更新审核', 'Update submitted for review'] }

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

  function entryRefusal(): MessagePair | undefined {
    if (!mayManageHubKind(getCurrentUser()?.role, query.module, query.sub)) {
      return isSupervisor()
        ? ['机构主管仅可管理国际学校', 'Supervisors manage international schools only']
        : ['运动主管仅可管理运动版块', 'Sport supervisors manage sport only']
    }
    return query.module && query.sub ? undefined : ['参数错误', 'This link is not right']
  }

  function pageTitle(): string {
    const { id, module, sub } = query
    if (sub === SPORTS_CLASS) return localText([hubPublishTitle(module, sub), 'Publish to home'])
    const { label, labelEn } = getHubSubMeta(sub)
    return localText(id ? [`${label} · 编辑`, `${labelEn} · Edit`] : [`${label} · 新建`, `${labelEn} · New`])
  }

  async function enter(): Promise<void> {
    if (stored.value || isLoading.value) return
    const refusal = entryRefusal()
    if (refusal) {
      showToast(localText(refusal))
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

  function saveRefusal(): MessagePair | undefined {
    if (!form.value.title.trim()) return ['请填写标题', 'Please enter a Chinese title']
    if (!form.value.cover_image) return ['请上传封面图', 'Please upload a cover']
    if (hasMisspeltPrice(form.value))
      return ['价格请填写 899 或 899.50 这样的数字', 'Enter prices as numbers such as 899 or 899.50']
    const isInReview = isSportSupervisor() && isOnline() && stored.value?.has_pending
    return isInReview ? ['已有内容在审核中，请等待管理员处理', 'A change is waiting for its review already'] : undefined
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
        text: t('hubEdit.changesThatWereRefusedWill'),
        confirmText: t('hubEdit.discard2'),
        isHarmful: true,
      },
    })

  /** A class time that was entered without its own "confirm" is not left behind unasked. */
  async function settleClassTime(): Promise<boolean> {
    if (!classTimes.isUnconfirmed()) return true
    const { draft } = classTimes.entry
    const refusal = classTimeRefusal(draft)
    const isSure = await showDialog({
      title: t('hubEdit.oneClassTimeIsNot'),
      text: refusal ? localText(refusal) : formatCourseScheduleRow(toScheduleRow(draft)),
      confirmText: localText(refusal ? ['不加入', 'Leave it out'] : ['加入', 'Add it']),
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
      text: t('hubEdit.familiesHaveToAsk', { price }),
      confirmText: t('hubEdit.saveAnyway'),
      cancelText: t('hubEdit.back'),
    })
  }

  async function save(): Promise<void> {
    const refusal = saveRefusal()
    if (refusal) {
      // Title, cover and status stand there.
      scroller.value?.scrollTo({ top: 0 })
      return showToast(localText(refusal))
    }
    if (!(await settleClassTime()) || !(await settlePrice())) return
    const failed = t('common.saveFailed')
    if (!(await act(send, { failed, toast: { duration: 3500 } }))) return
    isSaved.value = true
    keptEdits.markSaved(form.value)
    showToast(localText(words.value.done), { icon: 'success' })
    laterOnTop(backOrToMineTab, LEAVE_AFTER_MS)
  }

  return {
    stored,
    dropRejected,
    maySave: computed(() => !saving.value && !isSaved.value),
    saveText: computed(() => localText(words.value[saving.value ? 'busy' : 'button'])),
    save,
    keptEdits,
  }
}
