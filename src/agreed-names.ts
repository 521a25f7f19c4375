/** Names that the team has agreed on, for what the app itself calls otherwise. Nobody imports this file. */
import { t, type MessageKey } from '@/locale/lookup'
import { topPage } from '@/phone/pages'
import { PAGE_TABLE } from '@/routes/page-table'

export { deskKey as csConversationScopeKey } from '@/model/chat/desk'
export {
  takePendingChat as takePendingAffiliateCs,
  takePendingChat as takePendingHubCs,
  takePendingChat as takePendingInstitutionCs,
  takePendingChat as takePendingPlatformCs,
} from '@/shell/links/hand-off'

export const AUTH_REQUIRED_PAGE_ROUTES: ReadonlySet<string> = new Set(
  PAGE_TABLE.flatMap(page => ('for' in page ? page.path : [])),
)

export function setNavTitleByKey(key: MessageKey): void {
  const page = topPage()
  if (page) page.look.title = () => t(key)
}
