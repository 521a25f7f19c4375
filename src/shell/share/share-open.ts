/** Cards that others have shared. What one opens waits in the storage until the home tab has opened it. */
import { firstText, toText, type LooseRecord } from '@/base/fields'
import { pageUrl, type PageUrl } from '@/phone/pages'
import { storage } from '@/phone/storage/storage'
import { readStoredRecord } from '@/records/stored-record'
import { normalizeAffiliateAgentCode, PROMO_TAB } from '../promotion/referral'

const PENDING_KEY = 'mp_share_open_pending'
const PREFILL_TOKEN_KEY = 'mdac_prefill_pending_token'

/** The query of the card's page, written by `buildSharePath`. */
export type ShareOpenQuery = LooseRecord

export interface ShareOpenTarget {
  kind: 'inst' | 'hub' | 'mdacPrefill' | 'mdac' | 'mdacProfiles' | 'ref'
  url: PageUrl
  /** The id of a school or of a hub item. */
  id?: string
  prefillToken?: string
  /** The code of a promoter. */
  code?: string
  /** The page is a tab. */
  switchTab?: true
}

const hasKind = (query: ShareOpenQuery) => firstText(query, 't', 'type') !== ''

/**
 * What a card opens; without a query the one that waits. It goes on waiting until `consumeShareOpenPending`, unless it
 * leads nowhere.
 */
export function resolveShareOpenTarget(
  given: ShareOpenQuery = {},
  { consume = true } = {},
): { query: ShareOpenQuery; target: ShareOpenTarget } | null {
  const code = firstText(given, 'code', 'ref')
  const query = hasKind(given) ? given : code ? { ...given, t: 'ref', code } : peekShareOpenPending()
  if (!query) return null
  const target = targetOf(query)
  if (!target) {
    if (consume) consumeShareOpenPending()
    return null
  }
  if (target.prefillToken) stashMdacPrefillToken(target.prefillToken)
  stashShareOpenPending(query)
  return { query, target }
}

function targetOf(query: ShareOpenQuery): ShareOpenTarget | null {
  const { id, sub, inviteToken, inviteFrom, prefillToken } = query
  switch (firstText(query, 't', 'type')) {
    case 'inst':
    case 'institution':
      return toText(id) ? { kind: 'inst', id: toText(id), url: institutionDetailUrl(toText(id)) } : null
    case 'hub':
      return toText(id) ? { kind: 'hub', id: toText(id), url: hubDetailUrl(toText(id), toText(sub)) } : null
    case 'mdacPrefill': {
      const token = toText(prefillToken)
      const url = pageUrl('/subPkg/mdac-profiles/mdac-profiles', { prefillToken: token })
      return token ? { kind: 'mdacPrefill', prefillToken: token, url } : null
    }
    case 'mdac':
      return { kind: 'mdac', url: mdacInviteUrl(toText(inviteToken), toText(inviteFrom)) }
    case 'mdacProfiles':
    case 'mdac-profiles':
      return { kind: 'mdacProfiles', url: '/subPkg/mdac-profiles/mdac-profiles' }
    case 'ref':
    case 'affiliate':
    case 'promo': {
      const code = normalizeAffiliateAgentCode(firstText(query, 'code', 'ref'))
      return code ? { kind: 'ref', code, url: PROMO_TAB, switchTab: true } : null
    }
    default:
      return null
  }
}

export function institutionDetailUrl(id: string): PageUrl {
  return pageUrl('/subPkg/institution-detail/institution-detail', { id })
}

export function hubDetailUrl(id: string, sub = ''): PageUrl {
  return pageUrl('/subPkg/hub-detail/hub-detail', { id, sub })
}

export function mdacInviteUrl(inviteToken: string, inviteFrom = ''): PageUrl {
  return pageUrl('/subPkg/mdac/mdac', { new: 1, inviteToken, inviteFrom })
}

export function stashShareOpenPending(query: ShareOpenQuery): void {
  if (hasKind(query)) storage.set(PENDING_KEY, JSON.stringify(query))
}

export function peekShareOpenPending(): ShareOpenQuery | null {
  const query = readStoredRecord(PENDING_KEY)
  return hasKind(query) ? query : null
}

export function consumeShareOpenPending(): ShareOpenQuery | null {
  const query = peekShareOpenPending()
  storage.remove(PENDING_KEY)
  return query
}

/** A traveler whom somebody else has filled in; the page of travelers takes them over, perhaps after a login. */
export function stashMdacPrefillToken(token: string): void {
  if (token.trim()) storage.set(PREFILL_TOKEN_KEY, token.trim())
}

export const peekMdacPrefillToken = (): string => toText(storage.get(PREFILL_TOKEN_KEY))
export const clearMdacPrefillToken = (): void => storage.remove(PREFILL_TOKEN_KEY)
