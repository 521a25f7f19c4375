/** Where a tap on a notice leads. */
import { appEventBus } from '@/base/event-bus'
import { atLeastZero, firstPresent, type LooseRecord } from '@/base/fields'
import { closeLayers } from '@/phone/layers/open-layers'
import { pageUrl, pushPage, switchTab, topPage } from '@/phone/pages'
import { isStaff } from '@/session/current-role'
import { performForcedRemoteLogout } from '@/session/logout'
import { MSG_HUB_TAB, redirectToMsgHubMdac } from '@/session/message-hub'
import { openConversation } from '../links/hand-off'
import { parsePushPayload, pushKindOf } from './push-payload'

/** The tab listens only once it stands. */
const SHEET_DELAY_MS = 300

/**
 * Keyed by what `pushKindOf` returns. A kind without an entry here leads nowhere when tapped.
 */
const ROUTES: Readonly<Record<string, (payload: LooseRecord) => void>> = {
  force_logout: () => performForcedRemoteLogout({ reason: 'security' }),
  security_login: () => void pushPage('/subPkg/account-security/account-security'),
  system: () => void openSystemMessages(),
  cs: openChat,
  customer_service: openChat,
  institution_audit: openSchool,
  learner_profiles: () => void pushPage('/subPkgCefr/cefr-assessment/learner-profiles'),
  user_review_audit: () => void pushPage('/subPkg/my-reviews/my-reviews'),
  merchant_reply_audit: () => void pushPage('/subPkgAdmin/merchant/merchant'),
  admin_audit: () => void pushPage('/subPkgAdmin/admin-workbench/admin-workbench'),
  mdac_admin_submit: redirectToMsgHubMdac,
}

export function routePushPayload(message: unknown): void {
  const payload = parsePushPayload(message)
  const kind = pushKindOf(payload)
  // The kind comes from the message, so only the table's own keys count; a name such as "toString"
  // would otherwise find an inherited function. Unknown kinds return before any open layer is
  // closed.
  if (!Object.hasOwn(ROUTES, kind)) return
  closeLayers()
  ROUTES[kind]!(payload)
}

function openChat(payload: LooseRecord): void {
  // Servers use either name for the conversation. When neither gives a number above zero, the list
  // of chats opens instead.
  const conversationId = atLeastZero(firstPresent(payload, 'conversationId', 'convId'))
  if (conversationId) openConversation({ conversationId, institutionId: atLeastZero(payload.institutionId) })
  else void switchTab(MSG_HUB_TAB)
}

/** To its editor, which says why it was refused. The profile tab lies beneath, with all schools of a merchant. */
async function openSchool({ institutionId }: LooseRecord): Promise<void> {
  const id = atLeastZero(institutionId)
  // The switch is awaited so that the editor is pushed on top of the profile tab. If the switch
  // fails, or the push names no school, it ends here.
  if (!(await switchTab('/pages/mine/mine')) || !id) return
  // For staff, school 5 gives `{ id: 5, admin: 1 }`; for others just `{ id: 5 }`.
  const query = isStaff() ? { id, admin: 1 } : { id }
  void pushPage(pageUrl('/subPkgAdmin/institution-edit/institution-edit', query))
}

async function openSystemMessages(): Promise<void> {
  // When the tab can't be opened, no timer is started and the event isn't sent.
  if (!(await switchTab(MSG_HUB_TAB))) return
  setTimeout(() => {
    // Whoever has moved on by then stays where they are.
    if (topPage()?.url === MSG_HUB_TAB) appEventBus.emit('OPEN_SYSTEM_MESSAGES')
  }, SHEET_DELAY_MS)
}
