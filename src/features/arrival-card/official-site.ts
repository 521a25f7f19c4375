import { MDAC_SITE_SETTING } from '@/base/settings'
import { appOrigin } from '@/phone/device/system'
import { hostOf } from '@/phone/device/web-view'

const SITE = (MDAC_SITE_SETTING || appOrigin()).replace(/\/+$/, '')

export const MDAC_OFFICIAL_REGISTER_URL = `${SITE}/mdac/main?registerMain`

/** A link may name any address, and ours would make a false form look official. */
export function isOfficialPage(address: string): boolean {
  return hostOf(address) === hostOf(SITE)
}
