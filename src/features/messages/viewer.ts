import { isAdmin, isCsAgentUser, isMerchant } from '@/session/current-role'
import { requireLogin } from '@/session/login-redirect'
import { getCurrentUser, isLoggedIn } from '@/session/session-store'

/** Who looks at the messages tab. When any of it changes, the tab's content is made anew. */
export interface Viewer {
  /** 0 for a guest. */
  readonly uid: number
  readonly isAdmin: boolean
  readonly isMerchant: boolean
  /** Works the platform's inbox, and has no threads of their own here. A merchant never does. */
  readonly isPlatformAgent: boolean
}

export function readViewer(): Viewer {
  const user = getCurrentUser()
  if (!user || !isLoggedIn()) return { uid: 0, isAdmin: false, isMerchant: false, isPlatformAgent: false }
  return {
    uid: Number(user.uid),
    isAdmin: isAdmin(),
    isMerchant: isMerchant(),
    isPlatformAgent: isCsAgentUser() && !isMerchant(),
  }
}

export const goLogin = (): void => void requireLogin(undefined, '')
