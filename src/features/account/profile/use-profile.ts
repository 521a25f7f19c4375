import { computed } from 'vue'
import { isRecord } from '@/base/fields'
import { onPageShow } from '@/phone/pages'
import { ensureLogin } from '@/session/login-redirect'
import { refreshUserProfile } from '@/session/refresh'
import { getCurrentUser, setSession } from '@/session/session-store'

/** The signed-in person, fetched anew each time the page shows. */
export function useProfile() {
  onPageShow(() => {
    if (ensureLogin()) void refreshUserProfile({ notify: false })
  })
  return computed(getCurrentUser)
}

/** Takes the user of an answer into the session, unless somebody else has signed in since the request. */
export function applyUser({ user }: { user?: unknown }): void {
  if (isRecord(user) && String(user.uid) === String(getCurrentUser()?.uid)) setSession({ user })
}
