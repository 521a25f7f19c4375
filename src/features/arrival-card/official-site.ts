import { MDAC_SITE_SETTING } from '@/base/settings'
import { appOrigin } from '@/phone/device/system'

export const MDAC_OFFICIAL_REGISTER_URL = `${(MDAC_SITE_SETTING || appOrigin()).replace(/\/+$/, '')}/mdac/main?registerMain`
