/*
 * Runs the checks that let a locked account be removed: biometrics, the pattern, the password or a
 * texted code. All work on the shared `card`, and a change of it starts the sheet over. Checks
 * that wait for an answer remember their card first and go through `pass`, which drops the result
 * if the card has changed. The pattern check is immediate and calls `onPassed` directly.
 */
import { computed, ref, watch, type Ref } from 'vue'
import { errorCodeOf } from '@/api/api-error'
import { t } from '@/locale/lookup'
import { verifyOwner } from '@/model/sign-in/calls'
import { showToast } from '@/phone/layers/feedback'
import { authenticateBiometric } from '@/session/accounts/biometric-checks'
import { useAction } from '@/ui/use-action'
import { lookUpNumber, sendForSignIn } from '../auth-calls'
import type { DrawnPattern } from '../PatternLockPad.vue'
import { codeDigits, useTextCode } from '../use-text-code'
import { tryPattern } from './pattern-tries'
import type { AccountCard } from './use-remembered-accounts'

/** Before this phone gives up a locked account. Any one of these checks lets it go. */
export function useRemovalChecks(card: Ref<AccountCard | null>, onPassed: () => void) {
  const tab = ref<'' | 'password' | 'sms'>('')
  const hasPassword = ref(true)
  const password = ref('')
  const code = ref('')
  const padReset = ref(0)
  const textCode = useTextCode('security')
  const { act, busy } = useAction()
  const toast = { duration: 3200 }

  watch(card, async next => {
    tab.value = ''
    // Assumed until the lookup says otherwise, so a failed lookup still offers the password.
    hasPassword.value = true
    const answer = next && (await lookUpNumber(next.number).catch(() => null))
    // If the card went from A to B during the lookup, A's answer must not decide what B is
    // offered.
    if (answer && card.value === next) hasPassword.value = answer.hasPassword === true
  })
  // Neither the password nor the code is carried over to another tab.
  watch(tab, () => (password.value = code.value = ''))

  /** The sheet may have closed, or turned to another account, before the answer came. */
  function pass(checked: AccountCard | null): void {
    if (checked && card.value === checked) onPassed()
  }

  function checkOwner(): Promise<boolean> {
    const checked = card.value
    return act(async () => {
      try {
        await authenticateBiometric({ reason: t('login.accountHistoryRemoveVerifyTitle') })
        pass(checked)
      } catch (error) {
        // A cancel and a lockout both end without a message here, and the account stays as it is.
        if (!['CANCELLED', 'LOCKOUT'].includes(errorCodeOf(error))) showToast(t('login.biometricFailed'), toast)
      }
    })
  }

  function checkPattern({ ok, nodes }: DrawnPattern): void {
    if (!ok) return showToast(t('login.patternLoginHint'))
    // Wrong patterns count per account in `tryPattern`, so those drawn here add to those drawn
    // when unlocking.
    const result = tryPattern(card.value!.account, nodes)
    if (result === 'right') return onPassed()
    padReset.value++
    showToast(t('login.patternLoginWrong'))
    // The account has just lost its pattern lock, so the sheet is left without a card, which also
    // resets the tab.
    if (result === 'locked') card.value = null
  }

  // Every tab other than "sms" is judged by the password. A code counts only if `codeDigits`
  // leaves something of it.
  const isFilled = computed(() => (tab.value === 'sms' ? codeDigits(code.value) !== '' : password.value !== ''))

  // Needs a card, since its number is read before `act` takes over the handling of errors.
  function checkTyped(): Promise<boolean> {
    const checked = card.value!
    const { number } = checked
    return act(
      async () => {
        await (tab.value === 'sms'
          ? sendForSignIn(verifyOwner, { ...number, method: 'sms', code: codeDigits(code.value) })
          : sendForSignIn(verifyOwner, { ...number, method: 'password', password: password.value }))
        // Reached only if the request didn't throw; a failure goes to `act` with the message
        // below.
        pass(checked)
      },
      { failed: t('login.loginFailed'), toast },
    )
  }

  return { tab, hasPassword, password, code, padReset, textCode, busy, isFilled, checkOwner, checkPattern, checkTyped }
}
