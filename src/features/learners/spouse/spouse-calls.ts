import { errorCodeOf } from '@/api/api-error'
import { fetchQrPicture } from '@/api/qr-picture'
import { atLeastZero, toList, toText, type LooseRecord } from '@/base/fields'
import { t, type MessageKey } from '@/locale/lookup'
import type { CoViewRequest, SpouseInvite, SpouseStatus } from '@/model/learners/learner-answers'
import { drawSpouseInviteQr } from '@/model/learners/calls'
import { authApiRequest } from '@/session/auth-request'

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
async function post<Answer>(path: string, data?: LooseRecord): Promise<Answer> {
  try {
    return await authApiRequest<Answer>({ path: `/user/spouse/${path}`, method: 'POST', data })
  } catch (error) {
    const key = familyBindErrorKeys.get(errorCodeOf(error))
    throw key ? new Error(t(key), { cause: error }) : error
  }
}

const toInvite = ({ code, expiresAt }: SpouseInvite) => ({ code: toText(code), expiresAt: atLeastZero(expiresAt) })

export async function fetchSpouseStatus(): Promise<SpouseStatus> {
  const status = await authApiRequest<Partial<SpouseStatus>>({ path: '/user/spouse/status' })
  return {
    hasAdultProfile: Boolean(status.hasAdultProfile),
    bound: Boolean(status.bound),
    spouse: status.spouse ? { nickName: toText(status.spouse.nickName) } : null,
    activeInvite: status.activeInvite ? toInvite(status.activeInvite) : null,
    pendingCoViewRequests: [...toList(status.pendingCoViewRequests)],
  }
}

export async function createSpouseInvite(): Promise<SpouseInvite> {
  return toInvite(await post<SpouseInvite>('invite'))
}

/** As a data URL; "" after any failure, since the code can still be typed. */
export function fetchInviteQr(code: string): Promise<string> {
  return fetchQrPicture(drawSpouseInviteQr, { code })
}

export function redeemSpouseInvite(code: string): Promise<unknown> {
  return post('redeem', { code })
}

export function unbindSpouse(): Promise<unknown> {
  return authApiRequest<unknown>({ path: '/user/spouse/unbind', method: 'DELETE' })
}

export function sendCoViewRequest(idCardNo: string): Promise<unknown> {
  return post('co-view-request', { idCardNo })
}

export function answerCoViewRequest({ id }: CoViewRequest, answer: 'accept' | 'reject'): Promise<unknown> {
  return post(`co-view-request/${encodeURIComponent(id)}/${answer}`)
}
