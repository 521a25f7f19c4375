/** What the app does by itself when it starts, comes to the front and leaves it. */
import { migratePlainAccessToken, readAccessToken } from '../api/tokens'
import { readyFirstPictures } from '../media/first-pictures'
import { onAppHide, onAppShow } from '../phone/app-state'
import { stopNotificationSummaryPolling, stopProfilePolling } from '../session/polls'
import { refreshProfileWithLiveToken, restoreSession, startProfilePolling } from '../session/refresh'
import { setupAuthInterceptor } from '../session/route-guards'
import { loadStoredUser } from '../session/session-store'

/** Before the first page: who is signed in, and which pages they may open. */
export function launch(): void {
  readyFirstPictures()
  migratePlainAccessToken()
  loadStoredUser()
  setupAuthInterceptor()
  onAppShow(comeToFront)
  onAppHide(leaveFront)
  void restoreSession().then(restored => {
    if (restored) comeToFront()
  })
}

function comeToFront(): void {
  if (!readAccessToken()) return
  void refreshProfileWithLiveToken()
  startProfilePolling()
}

function leaveFront(): void {
  stopProfilePolling()
  stopNotificationSummaryPolling()
}
