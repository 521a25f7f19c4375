/** Codes of promoters: how they are read, and the one that waits until its finder has signed in. */
import { toNumber, toText } from '@/base/fields'
import { t } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import { switchTab } from '@/phone/pages'
import { storage } from '@/phone/storage/storage'
import { readStoredRecord } from '@/records/stored-record'
import { productSite } from '../share/share-links'

/** Where a person came upon the code. */
type RefSource = 'deep-link' | 'scan' | 'mp-share' | 'promo-query'

export interface AffiliateRefStash {
  code: string
  /** Milliseconds. */
  at: number
  source: RefSource | ''
}

const STASH_KEY = 'affiliate_ref_pending'
export const PROMO_TAB = '/pages/affiliate-promo/affiliate-promo'

export function normalizeAffiliateAgentCode(code: unknown): string {
  return toText(code)
    .toUpperCase()
    .replace(/[^A-Z\d]/g, '')
    .slice(0, 16)
}

/** Only these can be shared. "P" and digits alone name a promoter who has no code yet. */
export function isFormalAffiliateAgentCode(code: unknown): boolean {
  const normal = normalizeAffiliateAgentCode(code)
  return normal.length >= 6 && !/^P\d+$/.test(normal)
}

/** The code in a scanned or pasted text: a referral text, an invite link, any address with a code, or the bare code. */
export function parseAffiliateRefFromRaw(raw: string): string {
  const text = raw.trim()
  const [, found] =
    /^QVRA_REF:(.*)/is.exec(text) ??
    /\/app\/ref\/([a-z\d]+)/i.exec(text) ??
    /[?&](?:code|ref)=([a-z\d]+)/i.exec(text) ??
    []
  if (found !== undefined) return normalizeAffiliateAgentCode(found)
  // Any other text would make a code, too, without its spaces and signs.
  return /^[a-z\d]{6,16}$/i.test(text) && isFormalAffiliateAgentCode(text) ? text.toUpperCase() : ''
}

/** Keeps the code that a text holds, and gives it; "" when there is none that counts. */
export function applyAffiliateRefFromRaw(raw: string, { source }: { source: RefSource }): string {
  const code = parseAffiliateRefFromRaw(raw)
  return stashAffiliateRef(code, { source }) ? code : ''
}

/** False for what is no formal code. */
export function stashAffiliateRef(code: unknown, { source = '' }: { source?: RefSource | '' } = {}): boolean {
  if (!isFormalAffiliateAgentCode(code)) return false
  return storage.set(STASH_KEY, JSON.stringify({ code: normalizeAffiliateAgentCode(code), at: Date.now(), source }))
}

export function peekAffiliateRef(): AffiliateRefStash | null {
  const { code, at, source } = readStoredRecord(STASH_KEY)
  if (!isFormalAffiliateAgentCode(code)) return null
  return {
    code: normalizeAffiliateAgentCode(code),
    at: toNumber(at) ?? 0,
    source: toText(source) as AffiliateRefStash['source'],
  }
}

export function consumeAffiliateRef(): AffiliateRefStash | null {
  const stash = peekAffiliateRef()
  storage.remove(STASH_KEY)
  return stash
}

/** For a code that has done its work. True when it was the one that waited. */
export function clearAffiliateRefIfMatches(code: unknown): boolean {
  const stash = peekAffiliateRef()
  if (!stash || stash.code !== normalizeAffiliateAgentCode(code)) return false
  storage.remove(STASH_KEY)
  return true
}

export function buildAffiliateInviteWebUrl(code: unknown): string {
  const normal = normalizeAffiliateAgentCode(code)
  return productSite() + (normal ? `/app/ref/${normal}` : '/app/')
}

/** Takes up a code that a person has followed, and shows them what it is about. */
export async function openReferral(code: string, source: RefSource): Promise<void> {
  const isKept = stashAffiliateRef(code, { source })
  await openAffiliatePromoTab()
  if (isKept) showToast(t('affiliatePromo.inviteCodeSaved'))
}

/** False when the tab could not be opened. */
function openAffiliatePromoTab(): Promise<boolean> {
  return switchTab(PROMO_TAB).then(
    channel => channel !== null,
    () => false,
  )
}
