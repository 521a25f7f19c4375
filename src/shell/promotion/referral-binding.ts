/** Tells the server which promoter has brought the signed-in person. */
import { errorCodeOf } from '@/api/api-error'
import { sleepMs } from '@/base/timers'
import type { MessagePair } from '@/locale/family'
import { localText } from '@/locale/lookup'
import type { AffiliateAttributionAnswer, AffiliateBindAnswer } from '@/model/promotion/affiliate-answers'
import { showToast } from '@/phone/layers/feedback'
import { bindAffiliate, confirmAffiliateBind, fetchMyAffiliateAttribution } from '@/records/promotion/affiliate-calls'
import { isLoggedIn } from '@/session/session-store'
import { clearAffiliateRefIfMatches, peekAffiliateRef, type AffiliateRefStash } from './referral'

interface AffiliateBindOptions {
  /** Without toasts; so by default. */
  silent?: boolean
  /** The own code of a person who is a promoter too. */
  selfAgentCode?: string
}

/** The server's answer, or a failure with its code: "ERROR" when there was no answer. */
type AffiliateBindResult = AffiliateBindAnswer & { ok?: false; error?: string }

const TEXTS = {
  bound: ['推广归属已确认', 'Your promoter is confirmed'],
  need_phone: ['请先验证手机号完成归属', 'Verify your phone number to confirm your promoter'],
  locked: ['已有归属，无法更换', 'You already have a promoter'],
  SELF_BIND: ['不能绑定自己的推广码', 'This is your own invite code'],
  invalid: ['推广码无效', 'This invite code is not valid'],
} satisfies Record<string, MessagePair>
/** After these the code has done its work. */
const FINAL_RESULTS = ['bound', 'already', 'locked', 'SELF_BIND']
const FINAL_ERRORS = ['SELF_BIND', 'AGENT_NOT_FOUND', 'INVALID_CODE']

let isRunning = false
/** Without a code to tell, asking the server once in a run is enough. */
let hasAsked = false

/** Tries again until the server has decided. `delays` are the pauses before each try. Never rejects. */
export async function flushPendingAffiliateBindWithRetry({
  delays = [0, 800, 2000],
  ...options
}: AffiliateBindOptions & { delays?: readonly number[] } = {}): Promise<AffiliateBindResult | null> {
  let result: AffiliateBindResult | null = null
  for (const delay of delays) {
    await sleepMs(delay)
    if (hasAsked && !peekAffiliateRef()) break
    if (!isLoggedIn()) continue
    result = await flushPendingAffiliateBind(options)
    if (result && isDecided(result)) break
  }
  return result
}

function isDecided({ result = '', error = 'ERROR', attribution }: AffiliateBindResult): boolean {
  return FINAL_RESULTS.includes(result) || error !== 'ERROR' || attribution?.status === 'candidate'
}

/** Null when there was nothing to do. Never rejects. */
async function flushPendingAffiliateBind({
  silent = true,
  selfAgentCode = '',
}: AffiliateBindOptions = {}): Promise<AffiliateBindResult | null> {
  if (isRunning || !isLoggedIn()) return null
  const stash = peekAffiliateRef()
  if (stash && clearAffiliateRefIfMatches(selfAgentCode)) {
    return { ok: false, result: 'SELF_BIND', message: localText(TEXTS.SELF_BIND) }
  }
  isRunning = true
  try {
    if (!stash) return await confirm()
    const { toast, ...result } = await bind(stash)
    if (toast && !silent) showToast(toast)
    return result
  } finally {
    isRunning = false
  }
}

async function bind({ code, source }: AffiliateRefStash): Promise<AffiliateBindResult & { toast: string }> {
  try {
    const answer = await bindAffiliate(code, source || 'client')
    const confirmed = answer.result === 'need_phone' && answer.phoneVerified ? await confirm() : null
    hasAsked = true
    const isConfirmed = confirmed?.result === 'bound' || confirmed?.result === 'already'
    if (isConfirmed || FINAL_RESULTS.includes(answer.result ?? '')) clearAffiliateRefIfMatches(code)
    return isConfirmed ? { ...confirmed, toast: localText(TEXTS.bound) } : { ...answer, toast: wordsOf(answer) }
  } catch (failure) {
    const error = errorCodeOf(failure) || 'ERROR'
    const { message } = failure as Error
    if (FINAL_ERRORS.includes(error)) clearAffiliateRefIfMatches(code)
    return { ok: false, error, message, toast: wordsOf({ result: error, message }) }
  }
}

/** The server thereby confirms a candidate whose phone number is verified by now. */
async function confirm(): Promise<AffiliateBindResult | null> {
  const answer = await confirmAffiliateBind().catch(() => null)
  hasAsked = true
  return answer
}

function wordsOf({ result, message = '' }: AffiliateBindAnswer): string {
  switch (result) {
    case 'bound':
    case 'need_phone':
    case 'SELF_BIND':
      return localText(TEXTS[result])
    case 'locked':
      return message || localText(TEXTS.locked)
    case 'AGENT_NOT_FOUND':
    case 'INVALID_CODE':
      return message || localText(TEXTS.invalid)
    case 'already':
      return ''
    default:
      return /超时|timeout|timed out/i.test(message) ? '' : message.slice(0, 40)
  }
}

/** Null without a session, and when the server gives no answer. */
export async function loadMyAffiliateAttribution(): Promise<AffiliateAttributionAnswer | null> {
  return isLoggedIn() ? fetchMyAffiliateAttribution().catch(() => null) : null
}
