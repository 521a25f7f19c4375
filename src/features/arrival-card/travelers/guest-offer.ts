import { localText } from '@/locale/lookup'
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
  const names = travelers.map(({ form }, index) => form.nameZh || resolveProfileLabel(form, index))
  const isWanted = await showDialog({
    title: localText(['继续使用登录前填写的入境卡？', 'Go on with the card from before you signed in?']),
    text: localText([
      `「${names.join('、')}」将加入您的入境信息，并从本机的访客资料中移除。`,
      `${names.join(', ')} will join your travelers, and will no longer be kept for guests of this phone.`,
    ]),
    confirmText: localText(['加入', 'Add']),
    cancelText: localText(['不加入', 'No']),
  })
  if (!isSignedInAs(owner)) return false
  if (isWanted) takeOverGuestTravelers(travelers, owner)
  else declineGuestTravelers(travelers, owner)
  return isWanted
}
