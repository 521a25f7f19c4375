import { firstCodePoints } from '@/base/text'
import { t } from '@/locale/lookup'
import { scanCode } from '@/phone/capture/pickers'
import { showDialog } from '@/phone/layers/feedback'
import { isFormalAffiliateAgentCode, openReferral, parseAffiliateRefFromRaw } from '@/shell/promotion/referral'

const SHOWN_CHARACTERS = 200

/** Takes up the invite that a scanned code holds. Of any other code it shows what is written there. */
export async function scanInvite(): Promise<void> {
  const text = (await scanCode().catch(() => '')).trim()
  if (!text) return
  const code = parseAffiliateRefFromRaw(text)
  if (isFormalAffiliateAgentCode(code)) return openReferral(code, 'scan')
  const shown = firstCodePoints(text, SHOWN_CHARACTERS)
  await showDialog({
    title: t('home.scanResultTitle'),
    text: shown === text ? text : `${shown}…`,
    noCancel: true,
  })
}
