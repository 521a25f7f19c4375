/** Where shared cards lead: to a page of the app inside the chat app, to the web site for everybody else. */
import { appendQueryParams } from '@/api/query'
import { toNumber, toText } from '@/base/fields'
import { PRODUCT_SITE_SETTING } from '@/base/settings'
import { appOrigin } from '@/phone/device/system'
import { storage } from '@/phone/storage/storage'

// --- web pages ---------------------------------------------------------------------------------------------------------

/** What a card is about. */
export interface ShareTarget {
  kind?: 'inst' | 'hub' | 'mdac' | 'ref'
  id?: number | string
  /** The sub-category of a hub item. */
  sub?: string
  /** The token of an invitation to fill in an arrival card. */
  token?: string
  /** The code of a promoter. */
  code?: string
}

/** The app's web site, without a slash at the end. */
export function productSite(): string {
  return (PRODUCT_SITE_SETTING || appOrigin()).replace(/\/+$/, '')
}

export function buildShareWebUrl({ kind, id, sub, token, code }: ShareTarget): string {
  const parts = { inst: [id], hub: [sub, id], mdac: [token], ref: [code] }
  const path = kind ? [kind, ...parts[kind]] : []
  return `${productSite()}/app/${path.every(Boolean) ? path.map(part => encodeURIComponent(part!)).join('/') : ''}`
}

// --- pages of the app --------------------------------------------------------------------------------------------------

interface SharePathOptions {
  /** What the card opens: "inst", "hub", "mdac", "mdacPrefill", "mdacProfiles" or "ref". `t` says the same. */
  type?: string
  t?: string
  id?: number | string
  sub?: string
  inviteToken?: string
  prefillToken?: string
  new?: 1 | '1' | boolean
  inviteFrom?: number | string
  code?: string
  ref?: string
}

export function buildSharePath({ type, t, new: isNew, ...options }: SharePathOptions): string {
  const { id, sub, inviteToken, prefillToken, inviteFrom, code, ref } = options
  // Cards carry their query in this order.
  const query = { t: toText(type) || toText(t), id, sub, inviteToken, prefillToken, new: Number(isNew) || '' }
  return appendQueryParams('/pages/index/index', { ...query, inviteFrom, code, ref })
}

export const buildInstitutionSharePath = (id: number | string): string => buildSharePath({ type: 'inst', id })
export const buildHubSharePath = (id: number | string, sub = ''): string => buildSharePath({ type: 'hub', id, sub })
export const buildAffiliateRefSharePath = (code: string): string => buildSharePath({ type: 'ref', code: code.trim() })

// --- the mini-program --------------------------------------------------------------------------------------------------

/** As mini-programs name their pages: without the leading slash. */
export function normalizeMiniProgramPath(path = ''): string {
  return path.trim().replace(/^\/+/, '') || 'pages/index/index'
}

/** 0 released, 1 test, 2 preview. */
export function getWxMiniProgramEnvType(): 0 | 1 | 2 {
  const type = toNumber(storage.get('wx_mp_env_type'))
  return type === 1 || type === 2 ? type : 0
}
