/** The steps of the role sheet and what each sends. What was done before a failure stands. */
import { computed, ref, shallowRef } from 'vue'
import { setRole } from '@/model/user-admin/calls'
import type { UserRow } from '@/model/user-admin/user-answers'
import { showDialog, showToast } from '@/phone/layers/feedback'
import type { InstitutionAdminItem } from '@/records/institutions/institution-calls'
import { send } from '@/session/auth-request'
import { useAction } from '@/ui/use-action'
import { choiceLabel, choiceOf, withCell, type RoleCell } from './role-choice'
import { schoolNames, useBindList } from './use-bind-list'

export const MAX_MERCHANT_SCHOOLS = 10

/** "set" picks the school with which a user becomes a merchant, "add" gives a merchant more. */
type Step = 'role' | 'set' | 'add'

export type SetAgent = (uid: number, isAgent: boolean) => Promise<void>

export type RoleChange = ReturnType<typeof useRoleChange>

export function useRoleChange(setAgent: SetAgent, onChanged: (user: UserRow) => void) {
  const isOpen = ref(false)
  const user = shallowRef<UserRow>({ uid: 0, nickName: '', phone: '', role: 'user' })
  const choice = shallowRef(choiceOf(user.value))
  const step = ref<Step>('role')
  const selectedId = ref<number | null>(null)
  const bindList = useBindList(() => user.value.uid)
  const { act, busy } = useAction()

  const isDirty = computed(() => {
    const actual = choiceOf(user.value)
    return actual.role !== choice.value.role || actual.isCsAgent !== choice.value.isCsAgent
  })

  function open(row: UserRow): void {
    user.value = row
    choice.value = choiceOf(row)
    isOpen.value = true
    goTo('role')
    void bindList.load()
  }

  function close(): void {
    if (!busy.value) isOpen.value = false
  }

  function goTo(next: Step): void {
    if (busy.value) return
    step.value = next
    selectedId.value = null
  }

  function choose(cell: RoleCell): void {
    if (busy.value) return
    choice.value = withCell(choice.value, cell)
    if (choice.value.role === 'merchant') void bindList.load()
  }

  function update(changes: Partial<UserRow>): void {
    user.value = { ...user.value, ...changes }
    onChanged(user.value)
  }

  async function sendChoice(): Promise<void> {
    const { role, isCsAgent } = choice.value
    const { uid } = user.value
    if (role !== user.value.role) {
      if (user.value.role === 'merchant') await bindList.unbindAll()
      update({ role, roleLabel: undefined, ...(await send(setRole, { uid, role })).user })
    }
    if (isCsAgent !== Boolean(user.value.isCsAgent)) {
      await setAgent(uid, isCsAgent)
      update({ isCsAgent })
    }
  }

  function confirmChoice(): void {
    if (choice.value.role === 'merchant' && user.value.role !== 'merchant') {
      void bindList.load()
      return goTo('set')
    }
    const save = async () => {
      await sendChoice()
      showToast(`已设为${choiceLabel(choice.value)}`, { icon: 'success' })
      isOpen.value = false
    }
    void act(save, { failed: '更新失败' })
  }

  function refusesMore(): boolean {
    const isFull = bindList.bound.value.length >= MAX_MERCHANT_SCHOOLS
    if (isFull) showToast('同一账号最多绑定 10 个机构')
    return isFull
  }

  async function addSchool(): Promise<void> {
    const { uid } = user.value
    await bindList.load()
    if (user.value.uid === uid && !refusesMore()) goTo('add')
  }

  function select(school: InstitutionAdminItem): void {
    if (busy.value) return
    if (bindList.bound.value.includes(school)) showToast('该机构已绑定到当前账号')
    else selectedId.value = school.id
  }

  function bindSelected(): void {
    const isAdding = step.value === 'add'
    const bind = async () => {
      await bindList.fetchSchools()
      const school = bindList.schools.value.find(({ id }) => id === selectedId.value)
      if (!school || (isAdding && refusesMore())) return
      const text = `该机构已绑定 UID ${school.merchantUid}，确定换绑为当前用户？`
      if (school.merchantUid && !(await showDialog({ title: '换绑机构', text }))) return
      await sendChoice()
      await bindList.setMerchant(school.id, user.value.uid)
      showToast(isAdding ? '已添加机构' : '已设为语言机构并绑定机构', { icon: 'success' })
      selectedId.value = null
      isOpen.value = isAdding
    }
    void act(bind, { failed: '绑定失败' })
  }

  function unbind(school: InstitutionAdminItem): void {
    const send = async () => {
      await bindList.fetchSchools()
      if (!bindList.bound.value.some(({ id }) => id === school.id)) return showToast('该机构未绑定到当前账号')
      await bindList.setMerchant(school.id, null)
      showToast('已取消绑定', { icon: 'success' })
    }
    const text = `确定取消绑定「${schoolNames(school).primary}」？`
    void act(send, { failed: '取消绑定失败', confirm: { title: '取消绑定', text, isHarmful: true } })
  }

  const state = { isOpen, user, choice, step, selectedId, bindList, busy, isDirty }
  return { ...state, open, close, goTo, choose, confirmChoice, addSchool, select, bindSelected, unbind }
}
