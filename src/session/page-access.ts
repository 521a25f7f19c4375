/** Who may open a page: the page table says whom it is for, and this who belongs to them. */
import type { MessagePair } from '@/locale/family'
import { localText } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import { PAGE_TABLE, type Audience } from '@/routes/page-table'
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

/** Undefined for a page that is open to everybody. */
export function audienceOf(path: string): Audience | undefined {
  const page = PAGE_TABLE.find(each => each.path === path)
  return page && 'for' in page ? page.for : undefined
}

export const isInAudience = (audience: Audience): boolean => AUDIENCES[audience][0]()

export const tellRefusal = (audience: Audience): void => showToast(localText(AUDIENCES[audience][1]))
