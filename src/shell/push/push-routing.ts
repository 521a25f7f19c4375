/** Where a tap on a notice leads. */
import { appEventBus } from '@/base/event-bus'
import { pushPage, switchTab } from '@/phone/pages'
import { performForcedRemoteLogout } from '@/session/logout'
import { MSG_HUB_TAB, redirectToMsgHubMdac } from '@/session/message-hub'
import { parsePushPayload, pushKindOf } from './push-payload'

/** The tab listens only once it stands. */
const SHEET_DELAY_MS = 300

const ROUTES: Readonly<Record<string, () => void>> = {
  force_logout: () => performForcedRemoteLogout({ reason: 'security' }),
  security_login: () => void openSystemMessages(),
  system: () => void openSystemMessages(),
  cs: () => void switchTab(MSG_HUB_TAB),
  customer_service: () => void switchTab(MSG_HUB_TAB),
  institution_audit: () => void switchTab('/pages/mine/mine'),
  user_review_audit: () => void pushPage('/subPkg/my-reviews/my-reviews'),
  merchant_reply_audit: () => void pushPage('/subPkgAdmin/merchant/merchant'),
  admin_audit: () => void pushPage('/subPkgAdmin/admin-workbench/admin-workbench'),
  mdac_admin_submit: redirectToMsgHubMdac,
}

export function routePushPayload(message: unknown): void {
  const kind = pushKindOf(parsePushPayload(message))
  if (Object.hasOwn(ROUTES, kind)) ROUTES[kind]!()
}

async function openSystemMessages(): Promise<void> {
  if (await switchTab(MSG_HUB_TAB)) setTimeout(() => appEventBus.emit('OPEN_SYSTEM_MESSAGES'), SHEET_DELAY_MS)
}
