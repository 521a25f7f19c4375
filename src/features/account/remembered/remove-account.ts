/*
 * Asks whether a remembered account may be removed, in words that fit its locks, and passes on the
 * dialog's answer. Nothing is removed here.
 */
import { t, type MessageKey } from '@/locale/lookup'
import { biometricSupport } from '@/phone/identity/biometrics'
import { showDialog } from '@/phone/layers/feedback'
import type { AccountCard } from './use-remembered-accounts'

export function confirmRemoval(card: AccountCard): Promise<boolean> {
  // For a locked account, confirming only leads on to a check of the owner, so the button is
  // marked harmful just for one without a lock.
  const isLocked = card.hasBiometric || card.hasPattern
  return showDialog({
    text: t(questionFor(card), { phone: card.maskedPhone }),
    confirmText: t(isLocked ? 'login.accountHistoryRemoveConfirmBtnNext' : 'login.accountHistoryRemoveConfirmBtnPlain'),
    cancelText: t('login.accountHistoryRemoveCancel'),
    isHarmful: !isLocked,
  })
}

function questionFor({ hasBiometric, hasPattern }: AccountCard): MessageKey {
  if (hasBiometric && hasPattern) return 'login.accountHistoryRemoveNeedVerify'
  if (hasPattern) return 'login.accountHistoryRemoveNeedVerifyPattern'
  if (!hasBiometric) return 'login.accountHistoryRemoveConfirm'
  // Reached with a biometric lock alone. Any kind other than "face" gets the finger wording.
  return biometricSupport().kind === 'face'
    ? 'login.accountHistoryRemoveNeedVerifyBioFace'
    : 'login.accountHistoryRemoveNeedVerifyBioFinger'
}
