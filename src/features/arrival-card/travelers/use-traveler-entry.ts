import { ApiError } from '@/api/api-error'
import type { LooseRecord } from '@/base/fields'
import { getAppLocale, t } from '@/locale/lookup'
import { acceptPrefill } from '@/model/arrival-card/calls'
import { blankMdacForm, MDAC_IDENTITY_FIELDS } from '@/model/arrival-card/form'
import { findPassportHolder } from '@/model/arrival-card/passport-holder'
import { canAddAnotherMdacProfile, getActiveProfile } from '@/model/arrival-card/profiles'
import { mergePassportOcrIntoForm } from '@/model/arrival-card/recognition-merge'
import { askingToRetry } from '@/media/upload/ask-to-retry'
import { pickImageFromCameraOrAlbum } from '@/media/upload/pick'
import { showToast, whileLoading } from '@/phone/layers/feedback'
import { pageUrl, pushPage, usePage } from '@/phone/pages'
import { changeCard } from '@/records/arrival-card/profile-changes'
import { migrateDraftToProfiles, newMdacProfile } from '@/records/arrival-card/profile-store'
import { recognizePassportImage } from '@/records/recognition'
import { send } from '@/session/auth-request'
import { ensureLogin } from '@/session/login-redirect'
import { isSignedInAs } from '@/session/owner/owner-sync'
import { getUserOwnerKey } from '@/session/session-store'
import { clearMdacPrefillToken, peekMdacPrefillToken, stashMdacPrefillToken } from '@/shell/share/share-open'
import { useAction, wordsOf } from '@/ui/use-action'
import type { MdacConsentKind } from '../consent/consent-copy'

const openForm = (query: { profileId?: string; markEmpty?: 1 }) => pushPage(pageUrl('/subPkg/mdac/mdac', query))

/** The ways into a traveler's form, and the ways by which a traveler joins the list. */
export function useTravelerEntry(promptMdacConsent: (kind: MdacConsentKind) => Promise<boolean>) {
  const { act } = useAction()

  const editProfile = (profileId: string) => void openForm({ profileId })

  /** An incomplete traveler is opened in place of a new one. */
  async function ensureCanAddMore(): Promise<boolean> {
    if (!(await promptMdacConsent('module'))) return false
    const store = migrateDraftToProfiles()
    const room = canAddAnotherMdacProfile(store, null, getAppLocale() === 'en' ? 'en' : 'zh')
    if (room.ok) return true
    showToast(room.message, { duration: 3200 })
    await openForm({ profileId: getActiveProfile(store)?.id })
    return false
  }

  /** Somebody in the list gets their renewed passport. */
  function addHolder(passport: LooseRecord): string {
    const read = mergePassportOcrIntoForm(blankMdacForm(), passport)
    const card = findPassportHolder(migrateDraftToProfiles().profiles, read) ?? newMdacProfile(blankMdacForm())
    const form = mergePassportOcrIntoForm(card.form, passport)
    return changeCard(card, form, getUserOwnerKey(), { entered: MDAC_IDENTITY_FIELDS }).id
  }

  const addByHand = () => act(async () => (await ensureCanAddMore()) && openForm({ markEmpty: 1 }))

  const addByPassport = () =>
    act(
      async () => {
        if (!(await ensureCanAddMore())) return
        const owner = getUserOwnerKey()
        const photo = await pickImageFromCameraOrAlbum()
        const passport = await askingToRetry(() =>
          whileLoading(t('familyMdac.scanning'), () => recognizePassportImage(photo)),
        )
        if (isSignedInAs(owner)) await openForm({ profileId: addHolder(passport) })
      },
      { toast: { duration: 2800 } },
    )

  // Stashed, so that it outlasts a detour through the login page.
  stashMdacPrefillToken(usePage().query.prefillToken ?? '')
  let isAccepting = false

  /** A token that fails for a passing reason is tried again the next time. */
  async function tryAcceptPrefillShare(): Promise<void> {
    const prefillToken = peekMdacPrefillToken()
    if (!prefillToken || isAccepting) return
    if (!ensureLogin(pageUrl('/subPkg/mdac-profiles/mdac-profiles', { prefillToken }))) return
    if (!(await promptMdacConsent('module')) || !(await promptMdacConsent('prefillAccept'))) return
    isAccepting = true
    try {
      await whileLoading(t('familyMdac.prefillAccepting'), () => send(acceptPrefill, { token: prefillToken }))
      clearMdacPrefillToken()
      showToast(t('familyMdac.prefillAccepted'), { icon: 'success' })
    } catch (error) {
      const text = wordsOf(error) || t('familyMdac.prefillAcceptFailed')
      const told = `${error instanceof ApiError ? error.code : ''} ${text}`
      if (!/登录|UNAUTHORIZED/i.test(told)) showToast(text, { duration: 2800 })
      if (/自己分享|SELF_SHARE|SHARE_GONE/i.test(told)) clearMdacPrefillToken()
    } finally {
      isAccepting = false
    }
  }

  return { editProfile, addByHand, addByPassport, tryAcceptPrefillShare }
}
