/*
 * Decides whether a remembered account may be opened on this phone. Biometrics come first, a
 * pattern stands in where the phone can't check them, and an account without either lock opens at
 * once. A pattern request is a promise whose resolver is kept in `settle`, and it ends with the
 * right pattern or with the closing of the sheet. Only one such request is held at a time.
 */
import { ref, watch } from 'vue'
import { errorCodeOf } from '@/api/api-error'
import { t } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import { wipeLocalAccountLoginArtifacts } from '@/session/accounts/account-traces'
import { authenticateBiometric, getBiometricSupport } from '@/session/accounts/biometric-checks'
import { hasPatternLock, isBiometricLoginEnabled } from '@/session/accounts/quick-unlock'
import { markAccountRememberedAfterLogout } from '@/session/accounts/remembered-accounts'
import type { DrawnPattern } from '../PatternLockPad.vue'
import { tryPattern } from './pattern-tries'

/** "refused" has been told where there was something to tell; "sign-in" wants a fresh one. */
type UnlockResult = 'open' | 'refused' | 'sign-in'

/** Asks for the lock of a remembered account. Show a `PatternSheet` for it. */
export function useAccountUnlock() {
  const drawing = ref(false)
  /** Clears the pad. */
  const padReset = ref(0)
  let account = ''
  let settle = (_: UnlockResult) => {}

  async function unlock(name: string): Promise<UnlockResult> {
    if (isBiometricLoginEnabled(name)) {
      const { supported, enrolled } = await getBiometricSupport()
      if (supported && enrolled) return checkOwner(name)
      // The biometric lock is on, but the phone can't check it and there is no pattern to fall
      // back on. The account is marked for a fresh sign-in, because falling through would open it
      // as unlocked.
      if (!hasPatternLock(name)) {
        markAccountRememberedAfterLogout({ account: name })
        return 'sign-in'
      }
    }
    return hasPatternLock(name) ? askForPattern(name) : 'open'
  }

  function askForPattern(name: string): Promise<UnlockResult> {
    account = name
    padReset.value++
    drawing.value = true
    // The resolver outlives this call, so that `onPattern` and the watcher below can answer it.
    return new Promise(resolve => (settle = resolve))
  }

  // However the sheet closes: without the right pattern, it is a refusal.
  watch(drawing, open => open || settle('refused'), { flush: 'sync' })

  function onPattern({ ok, nodes }: DrawnPattern): void {
    if (!ok) return showToast(t('login.patternLoginHint'))
    const result = tryPattern(account, nodes)
    // This has to come before `drawing` turns false. The watcher runs at once and settles with
    // "refused", which has no effect on a promise that is already resolved.
    if (result === 'right') settle('open')
    else showToast(t('login.patternLoginWrong'), result === 'locked' ? { duration: 2800 } : {})
    padReset.value++
    // Only a plain wrong pattern keeps the pad open. When the account is locked, this closing is
    // what refuses the request.
    drawing.value = result === 'wrong'
  }

  return { unlock, drawing, padReset, onPattern }
}

async function checkOwner(account: string): Promise<UnlockResult> {
  try {
    await authenticateBiometric({ reason: t('login.biometricVerifyReason') })
    return 'open'
  } catch (error) {
    const code = errorCodeOf(error)
    // A lockout costs the account its local sign-in data, whereas a cancel or another failure
    // leaves it alone.
    if (code === 'LOCKOUT') wipeLocalAccountLoginArtifacts(account)
    if (code !== 'CANCELLED') {
      const key = code === 'LOCKOUT' ? 'login.biometricLockout' : 'login.biometricFailed'
      showToast(t(key), { duration: 2800 })
    }
    return 'refused'
  }
}
