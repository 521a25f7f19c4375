/** Who may open a page: the page table says whom it is for, and this who belongs to them. */
import type { MessagePair } from '@/locale/family'
import { localText } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import { PAGE_TABLE, type AppRoute, type Audience } from '@/routes/page-table'
import { isAdmin, isMerchant, isSportCsAgentUser, isStaff, isSupervisor } from './current-role'
import { isLoggedIn } from './session-store'

const NO_ACCESS: MessagePair = ['无权限访问', 'No access']
const SCHOOLS_ONLY: MessagePair = ['仅语言机构可访问', 'Schools only']

const AUDIENCES: Readonly<Record<Audience, readonly [includesUser: () => boolean, refusal: MessagePair]>> = {
  users: [isLoggedIn, NO_ACCESS],
  merchants: [isMerchant, SCHOOLS_ONLY],
  schools: [() => isMerchant() || isSupervisor() || isAdmin(), SCHOOLS_ONLY],
  staff: [isStaff, NO_ACCESS],
  admins: [isAdmin, ['仅管理员可访问', 'Administrators only']],
  sportAgents: [isSportCsAgentUser, NO_ACCESS],
}

const rowOf = (path: string): AppRoute | undefined => PAGE_TABLE.find(each => each.path === path)

/** Undefined for a page that is open to everybody. */
export const audienceOf = (path: string): Audience | undefined => rowOf(path)?.for

export const isInAudience = (audience: Audience): boolean => AUDIENCES[audience][0]()

export const tellRefusal = (path: string, audience: Audience): void =>
  showToast(localText(rowOf(path)?.refusals?.[audience] ?? AUDIENCES[audience][1]))
