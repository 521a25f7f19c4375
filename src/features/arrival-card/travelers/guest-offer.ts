import { getAppLocale, localText, t } from '@/locale/lookup'
import { resolveProfileLabel } from '@/model/arrival-card/profiles'
import { showDialog } from '@/phone/layers/feedback'
import {
  declineGuestTravelers,
  guestTravelersFor,
  takeOverGuestTravelers,
} from '@/records/arrival-card/guest-travelers'
import { isSignedInAs } from '@/session/owner/owner-sync'
import { getUserOwnerKey } from '@/session/session-store'

/** Asks an account once about each card that was filled in before signing in. True when it has taken one over. */
export async function offerGuestTravelers(): Promise<boolean> {
  const owner = getUserOwnerKey()
  const travelers = guestTravelersFor(owner)
  if (travelers.length === 0) return false
  const lang = getAppLocale() === 'en' ? 'en' : 'zh'
  const names = travelers.map(({ form }, index) => form.nameZh || resolveProfileLabel(form, index, lang))
  const isWanted = await showDialog({
    title: t('familyMdac.guestCardTitle'),
    text: t('familyMdac.guestCardText', { names: names.join(localText(['、', ', '])) }),
    confirmText: t('familyMdac.add'),
    cancelText: t('familyMdac.no'),
  })
  if (!isSignedInAs(owner)) return false
  if (isWanted) takeOverGuestTravelers(travelers, owner)
  else declineGuestTravelers(travelers, owner)
  return isWanted
}
