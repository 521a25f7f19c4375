import { errorCodeOf } from '@/api/api-error'
import type { SentFields } from '@/api/calls'
import type { Call } from '@/base/calls'
import { atLeastZero, toList, toText } from '@/base/fields'
import { t, type MessageKey } from '@/locale/lookup'
import { inviteSpouse, readSpouseStatus } from '@/model/learners/calls'
import type { SpouseInvite, SpouseStatus } from '@/model/learners/learner-answers'
import { send } from '@/session/auth-request'

const familyBindErrorKeys = new Map<string, MessageKey>([
  ['INVITE_NOT_FOUND', 'spouse.errInviteNotFound'],
  ['INVITE_EXPIRED', 'spouse.errInviteExpired'],
  ['INVITE_USED', 'spouse.errInviteUsed'],
  ['SPOUSE_ALREADY_BOUND', 'spouse.errAlreadyBound'],
  ['GENDER_MISMATCH', 'spouse.errGenderMismatch'],
  ['NEED_ADULT_PROFILE', 'spouse.errNeedAdultProfile'],
  ['INVITE_REGEN_TOO_SOON', 'spouse.errRegenTooSoon'],
  ['SELF_BIND', 'spouse.errSelfBind'],
])

/** A refusal by one of the binding's rules gets the app's own words. */
export async function sendForBinding<Fields, Answer>(
  call: Call<Fields, Answer>,
  ...fields: SentFields<Fields, object>
): Promise<Answer> {
  try {
    return await send(call, ...fields)
  } catch (error) {
    const key = familyBindErrorKeys.get(errorCodeOf(error))
    throw key ? new Error(t(key), { cause: error }) : error
  }
}

const toInvite = ({ code, expiresAt }: SpouseInvite) => ({ code: toText(code), expiresAt: atLeastZero(expiresAt) })

export async function fetchSpouseStatus(): Promise<SpouseStatus> {
  const status: Partial<SpouseStatus> = await send(readSpouseStatus)
  return {
    hasAdultProfile: Boolean(status.hasAdultProfile),
    bound: Boolean(status.bound),
    spouse: status.spouse ? { nickName: toText(status.spouse.nickName) } : null,
    activeInvite: status.activeInvite ? toInvite(status.activeInvite) : null,
    pendingCoViewRequests: [...toList(status.pendingCoViewRequests)],
  }
}

export async function createSpouseInvite(): Promise<SpouseInvite> {
  return toInvite(await sendForBinding(inviteSpouse))
}
