/**
 * Face or fingerprint, or a pattern: one of the two opens a remembered account on this phone. Whoever changes it passes
 * the old lock first, and the old one goes only when the new one is stored.
 */
import { reactive, ref } from 'vue'
import { errorCodeOf } from '@/api/api-error'
import { toText } from '@/base/fields'
import { t, type MessageKey } from '@/locale/lookup'
import { biometricSupport } from '@/phone/identity/biometrics'
import { showToast } from '@/phone/layers/feedback'
import { onPageShow } from '@/phone/pages'
import { authenticateBiometric } from '@/session/accounts/biometric-checks'
import {
  disableBiometricLogin,
  hasPatternLock,
  isBiometricLoginEnabled,
  patternToText,
  removePatternLock,
  savePatternLock,
  setBiometricLoginEnabled,
  verifyPatternLock,
} from '@/session/accounts/quick-unlock'
import { getCurrentUser } from '@/session/session-store'
import type { DrawnPattern } from '../PatternLockPad.vue'
import { showNotice } from '../show-notice'

/**
 * 'create' and 'confirm' take a new pattern in two drawings. 'disable' and 'gate-for-bio' check
 * the stored one, before it is removed or before the sensor takes over.
 */
type PatternStep = 'create' | 'confirm' | 'disable' | 'gate-for-bio'

/** What the phone's prompt says: for a face, and for a finger. */
const REASONS = {
  enable: ['login.biometricEnableVerifyReasonFace', 'login.biometricEnableVerifyReasonFinger'],
  disable: ['accountSecurity.biometricDisableVerifyReasonFace', 'accountSecurity.biometricDisableVerifyReasonFinger'],
  toPattern: ['accountSecurity.bioVerifyToSwitchPatternFace', 'accountSecurity.bioVerifyToSwitchPatternFinger'],
} as const

const tell = (message: MessageKey, icon?: 'success') => showToast(t(message), { icon })
const account = () => toText(getCurrentUser()?.phone)

/**
 * Reads the locks of whoever is signed in at the time of the call, so it has to run again after
 * each change.
 */
function readLocks() {
  const { supported, enrolled, kind } = biometricSupport()
  return {
    hasSensor: supported && enrolled,
    isFace: kind === 'face',
    biometric: isBiometricLoginEnabled(account()),
    pattern: hasPatternLock(account()),
  }
}

export function useQuickSignIn() {
  const locks = reactive(readLocks())
  // Copies into the same reactive object, so what is bound to `locks` keeps following it.
  const refreshLocks = () => Object.assign(locks, readLocks())
  onPageShow(refreshLocks)

  const isPadOpen = ref(false)
  const padStep = ref<PatternStep>('create')
  const padReset = ref(0)
  let firstDrawing = ''
  let isPrompting = false

  function showPad(step: PatternStep): void {
    padStep.value = step
    // The counter changes even when the step stays the same, as when 'create' follows 'create'.
    padReset.value++
    isPadOpen.value = true
  }

  // Never throws: each error of the prompt ends as 'cancelled' or 'failed'.
  async function askSensor(why: keyof typeof REASONS): Promise<'passed' | 'cancelled' | 'failed'> {
    // A second tap while the prompt is open counts as cancelled and starts no second prompt.
    if (isPrompting) return 'cancelled'
    isPrompting = true
    try {
      await authenticateBiometric({ reason: t(REASONS[why][locks.isFace ? 0 : 1]) })
      return 'passed'
    } catch (error) {
      return errorCodeOf(error) === 'CANCELLED' ? 'cancelled' : 'failed'
    } finally {
      isPrompting = false
    }
  }

  /** Once the phone knows no face or finger any more, the lock opens for nobody, and nobody can be asked. */
  const passOldLock = async (why: 'disable' | 'toPattern') => (refreshLocks().hasSensor ? askSensor(why) : 'passed')

  async function enableBiometric(): Promise<void> {
    const outcome = await askSensor('enable')
    if (outcome === 'failed') {
      const title = t('accountSecurity.biometricEnableFailTitle')
      await showNotice(title, t('accountSecurity.biometricEnableFailBody'))
    }
    // A cancelled prompt ends without a word; a failed one has been told above.
    if (outcome !== 'passed') return
    setBiometricLoginEnabled(account(), true)
    // The pattern goes only here, so a prompt that was cancelled or failed leaves it working.
    removePatternLock(account())
    refreshLocks()
    tell('accountSecurity.biometricEnabledToast', 'success')
  }

  async function switchBiometric(on: boolean): Promise<void> {
    if (!account()) return tell('accountSecurity.verifyFirst')
    // Reads the phone anew, as a face or finger may have been added or removed since the page was
    // shown. The next line relies on the same fresh `locks`.
    if (on && !refreshLocks().hasSensor) return tell('accountSecurity.biometricUnsupported')
    // With a pattern set, `checkStoredPattern` calls `enableBiometric` once the right one is
    // drawn.
    if (on) return locks.pattern ? showPad('gate-for-bio') : enableBiometric()
    if ((await passOldLock('disable')) !== 'passed') return
    disableBiometricLogin(account())
    refreshLocks()
    tell('accountSecurity.biometricDisabledToast')
  }

  async function switchPattern(on: boolean): Promise<void> {
    if (!account()) return tell('accountSecurity.patternNeedPhone')
    // Only opens the pad; the pattern is removed in `checkStoredPattern`, after it has been drawn
    // correctly.
    if (!on) return showPad('disable')
    // With biometrics on, the sensor is asked before the pad opens. With no such lock, the drawing
    // starts at once.
    const outcome = locks.biometric ? await passOldLock('toPattern') : 'passed'
    if (outcome === 'passed') showPad('create')
    if (outcome === 'failed') tell('accountSecurity.switchVerifyFailed')
  }

  function confirmNewPattern(nodes: number[]): void {
    const isSame = patternToText(nodes) === firstDrawing
    // Saving is tried only when both drawings match, so a false result with `isSame` set means
    // that the store refused the pattern.
    if (!isSame || !savePatternLock(account(), nodes)) {
      tell(isSame ? 'accountSecurity.patternTooShort' : 'accountSecurity.patternMismatch')
      // Back to the first drawing, which replaces `firstDrawing`; a mismatch is never compared
      // with the old one again.
      return showPad('create')
    }
    disableBiometricLogin(account())
    refreshLocks()
    isPadOpen.value = false
    tell('accountSecurity.patternEnabledToast', 'success')
  }

  async function checkStoredPattern(nodes: number[]): Promise<void> {
    if (!verifyPatternLock(account(), nodes)) {
      // The step stays, so the next drawing is checked against the stored pattern again.
      padReset.value++
      return tell('accountSecurity.patternWrong')
    }
    isPadOpen.value = false
    // Closing the pad leaves `padStep` as it was, so it still tells what the check was for.
    if (padStep.value === 'gate-for-bio') return enableBiometric()
    removePatternLock(account())
    refreshLocks()
    tell('accountSecurity.patternDisabledToast')
  }

  async function onPattern({ ok, nodes }: DrawnPattern): Promise<void> {
    if (!ok) return tell('accountSecurity.patternTooShort')
    if (padStep.value === 'confirm') return confirmNewPattern(nodes)
    // What is left besides 'create' is 'disable' and 'gate-for-bio', and both check the stored
    // pattern.
    if (padStep.value !== 'create') return checkStoredPattern(nodes)
    // Kept as text, because `confirmNewPattern` compares the two drawings as strings.
    firstDrawing = patternToText(nodes)
    showPad('confirm')
  }

  return { locks, isPadOpen, padStep, padReset, switchBiometric, switchPattern, onPattern }
}
