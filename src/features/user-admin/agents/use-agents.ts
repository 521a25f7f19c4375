import { computed, ref } from 'vue'
import { requestOf } from '@/api/calls'
import { uploadCsAdminImage } from '@/media/upload/chat-uploads'
import type { CsAgent, CsScheduleSlot } from '@/model/chat/settings-answers'
import { addAgent, deleteDutySlot, renameAgent, uploadAgentAvatar } from '@/model/chat/settings-calls'
import { showToast } from '@/phone/layers/feedback'
import { send } from '@/session/auth-request'
import { useOfferedEdits } from '@/ui/forms/kept/use-offered-edits'
import { useAction } from '@/ui/use-action'
import { removeCsAgent, saveCsSlot } from './cs-admin-calls'
import { useAvatarUpload } from './use-avatar-upload'

/** By the number of the day, Sunday first. */
export const WEEKDAY_CHARACTERS = '日一二三四五六'

export function formatSlot(slot: Pick<CsScheduleSlot, 'weekdays' | 'startTime' | 'endTime'>, dash = ' - '): string {
  const days = slot.weekdays.map(day => `周${WEEKDAY_CHARACTERS[day] ?? day}`).join('、')
  return `${days} ${slot.startTime}${dash}${slot.endTime}`
}

const formOf = (agent?: CsAgent, mainSlot?: CsScheduleSlot) => ({
  displayNickName: agent?.displayNickName ?? '',
  weekdays: mainSlot?.weekdays ?? [1, 2, 3, 4, 5],
  startTime: mainSlot?.startTime ?? '09:00',
  endTime: mainSlot?.endTime ?? '18:00',
  slotId: mainSlot?.id ?? null,
})

/** The platform's agents with their duty slots, and the form of the selected one, which edits their first slot. */
export function useAgents(loadTab: (options: { silent: boolean }) => Promise<void>) {
  const list = ref<CsAgent[]>([])
  const slots = ref<CsScheduleSlot[]>([])
  const selectedUid = ref<number>()
  const form = ref(formOf())
  const edits = useOfferedEdits(form)
  const saving = useAction()
  const removing = useAction()
  const deletingSlot = useAction<number>()

  const selected = computed(() => list.value.find(({ uid }) => uid === selectedUid.value))
  const ownSlots = computed(() => slots.value.filter(({ agentUid }) => agentUid === selectedUid.value))

  /** An account that is no agent gives way to the first agent. */
  function select(uid = selectedUid.value): void {
    const agent = list.value.find(each => each.uid === uid) ?? list.value[0]
    selectedUid.value = agent?.uid
    edits.fill(`cs_agent_${agent?.uid ?? 0}`, formOf(agent, ownSlots.value[0]))
  }

  /** Turns the form into one for another slot, which exists once it is saved. */
  function addSlot(): void {
    Object.assign(form.value, { slotId: null, weekdays: [] })
  }

  function replaceEntry(agent: CsAgent): void {
    list.value = list.value.map(each => (each.uid === agent.uid ? agent : each))
  }

  function toggleWeekday(day: number): void {
    const { weekdays } = form.value
    form.value.weekdays = weekdays.includes(day) ? weekdays.filter(each => each !== day) : [...weekdays, day].sort()
  }

  async function save({ uid }: CsAgent): Promise<void> {
    if (!form.value.weekdays.length) return showToast('请选择在线星期')
    const sendForm = async () => {
      // What colleagues have saved since the form was read stays.
      await loadTab({ silent: true })
      if (selectedUid.value !== uid) return showToast('该客服已被移除')
      const sent = { ...form.value }
      const { displayNickName, slotId, ...times } = sent
      const { agent } = await send(renameAgent, { uid, displayNickName: displayNickName.trim() })
      if (agent) replaceEntry(agent)
      const { slot } = await saveCsSlot(slotId, { agentUid: uid, ...times })
      if (selectedUid.value === uid) {
        form.value.slotId = slot?.id ?? slotId
        edits.markSaved({ ...sent, slotId: form.value.slotId })
      }
      await loadTab({ silent: true })
      showToast('已保存', { icon: 'success' })
    }
    await saving.act(sendForm, { failed: '保存失败' })
  }

  const avatar = useAvatarUpload(async file => {
    const { agent } = await uploadCsAdminImage(file, requestOf(uploadAgentAvatar, { uid: selectedUid.value! }))
    if (agent) replaceEntry(agent)
    else await loadTab({ silent: true })
    return agent?.displayAvatarUrl ?? ''
  })

  async function addCsAgentByUid(uid: number): Promise<void> {
    const { agents = list.value } = await send(addAgent, { uid })
    list.value = agents
    await loadTab({ silent: true })
    select(uid)
  }

  async function removeCsAgentSilent({ uid }: { uid: number }): Promise<void> {
    const { agents = list.value.filter(each => each.uid !== uid) } = await removeCsAgent(uid)
    list.value = agents
    if (selectedUid.value === uid) selectedUid.value = undefined
  }

  const remove = (agent: CsAgent) =>
    removing.act(
      async () => {
        await removeCsAgentSilent(agent)
        await loadTab({ silent: false })
        showToast('已移除', { icon: 'success' })
      },
      {
        confirm: { title: '移除客服', text: `确定移除「${agent.nickName || `UID ${agent.uid}`}」？` },
        failed: '移除失败',
      },
    )

  const deleteSlot = (slot: CsScheduleSlot) =>
    deletingSlot.act(
      async () => {
        const { slots: left = slots.value.filter(({ id }) => id !== slot.id) } = await send(deleteDutySlot, {
          id: slot.id,
        })
        slots.value = left
        select()
        showToast('已删除', { icon: 'success' })
      },
      { confirm: { title: '删除时段', text: `${formatSlot(slot, '-')}？` }, failed: '删除失败', mark: slot.id },
    )

  return {
    list,
    slots,
    selected,
    form,
    edits,
    avatar,
    extraSlots: computed(() => ownSlots.value.filter(({ id }) => id !== form.value.slotId)),
    isSaving: saving.busy,
    isRemoving: removing.busy,
    deletingSlotId: deletingSlot.busyWith,
    select,
    toggleWeekday,
    hasSlots: computed(() => ownSlots.value.length > 0),
    addSlot,
    save,
    remove,
    deleteSlot,
    addCsAgentByUid,
    removeCsAgentSilent,
  }
}
