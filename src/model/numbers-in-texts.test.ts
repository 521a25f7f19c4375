import { expect, it } from 'vitest'
import { bothTexts } from '@/locale/lookup'
import { SHARE_DAYS } from './arrival-card/answers'
import { ORDER_PAY_HOURS } from './enrollment/order-limits'
import { WITHDRAW_MINUTES } from './institution/audit/editor-answers'
import { INVITE_MINUTES } from './learners/learner-answers'
import { FOLLOWUP_DAYS } from './reviews/review-answers'

it.each([
  [ORDER_PAY_HOURS, ['cart.submitPayDeadline', 'instDetail.submitPay24h', 'enrollList.emptyPendingSub']],
  [WITHDRAW_MINUTES, ['instEdit.submitConfirmContent']],
  [INVITE_MINUTES, ['spouse.inviteCountdown']],
  [
    SHARE_DAYS,
    ['mdacConsent.prefillShare.validity', 'mdacConsent.inviteSend.whatFriendsDo', 'familyMdac.inviteShareTitleValid'],
  ],
  [FOLLOWUP_DAYS, ['instDetail.followupWindow', 'instDetail.followupDoneMsg']],
] as const)('texts that spell out a limit say %i, as the rule does', (limit, keys) => {
  for (const key of keys) for (const text of bothTexts(key)) expect(text.match(/\d+/)?.[0], text).toBe(String(limit))
})
