import { useTemplateRef, watch } from 'vue'
import { getAppLocale, t } from '@/locale/lookup'
import { whileLoading } from '@/phone/layers/feedback'
import { onSharePage, usePage } from '@/phone/pages'
import { useAction } from '@/ui/use-action'
import type { MdacConsentKind } from '../consent/consent-copy'
import {
  createMdacInviteShare,
  MDAC_SHARE_THUMB,
  mdacFeatureSharePayload,
  shareMdacToWechat,
  type MdacSharePayload,
} from '../share/mdac-shares'
import { drawMdacProfilesShareCard } from '../share/share-cards'
import { useShareImage } from '../share/use-share-image'

export const stayRules = () => [
  {
    tag: t('familyMdac.stayRemindTagCountry'),
    line: t('familyMdac.stayRemindRuleLine1'),
  },
  { tag: t('familyMdac.stayRemindTagRules'), line: t('familyMdac.stayRemindRuleLine2') },
]

/** Shares the page itself, or an invitation. The page's template has the refs "shareStart" and "shareCanvas". */
export function useTravelersShare(promptMdacConsent: (kind: MdacConsentKind) => Promise<boolean>) {
  const { act } = useAction()
  const page = usePage()
  const start = useTemplateRef<HTMLElement>('shareStart')
  const canvas = useTemplateRef<HTMLCanvasElement>('shareCanvas')

  const { shareImage, isCapturing, refreshShareImage } = useShareImage({
    name: 'mdac-profiles',
    start: () => start.value,
    draw: () =>
      drawMdacProfilesShareCard(canvas.value!, {
        title: t('familyMdac.title'),
        rules: stayRules(),
        actions: [t('familyMdac.addTraveler'), t('familyMdac.passportAdd'), t('familyMdac.inviteFriend')],
      }),
  })
  watch(getAppLocale, () => refreshShareImage())

  /** Set while an invitation is what was shared last. */
  let invitation: MdacSharePayload | null = null

  onSharePage(() => {
    const { title, path } = invitation ?? mdacFeatureSharePayload()
    return { title, path, imageUrl: invitation ? MDAC_SHARE_THUMB : shareImage.value || undefined }
  })

  const shareInvitation = () =>
    act(async () => {
      if (!(await promptMdacConsent('module')) || !(await promptMdacConsent('inviteSend'))) return
      invitation = await whileLoading(t('common.loading'), createMdacInviteShare)
      await shareMdacToWechat(invitation)
    })

  const shareFeature = () =>
    act(async () => {
      invitation = null
      page.scroller.value?.scrollTo({ top: 0 })
      await refreshShareImage({ captureScreen: true })
      await shareMdacToWechat({ ...mdacFeatureSharePayload(), imageUrl: shareImage.value })
    })

  return { isCapturing, shareInvitation, shareFeature }
}
