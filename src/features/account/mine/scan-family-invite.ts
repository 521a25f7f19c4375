import { t } from '@/locale/lookup'
import { scanCode } from '@/phone/capture/pickers'
import { showToast } from '@/phone/layers/feedback'
import { pageUrl, pushPage } from '@/phone/pages'

const IN_QUERY = /[?&](?:code|bindCode|inviteCode|invite)=([^&#]+)/i
const IN_PATH = /\/(?:invite|bind)\/([\w-]+)/i

/** The code in an invitation's link; any other text is taken for the code itself. */
export function inviteCodeIn(text: string): string {
  const found = IN_QUERY.exec(text) ?? IN_PATH.exec(text)
  try {
    return found ? decodeURIComponent(found[1]!) : text
  } catch {
    return text
  }
}

/** A spouse's invitation is confirmed on the page of the learner profiles. */
export async function scanFamilyInvite(): Promise<void> {
  const text = await scanCode().catch(() => null)
  if (text === null) return showToast(t('mine.scanCancelled'))
  const bindCode = inviteCodeIn(text.trim())
  if (bindCode) await pushPage(pageUrl('/subPkgCefr/cefr-assessment/learner-profiles', { bindCode }))
}
