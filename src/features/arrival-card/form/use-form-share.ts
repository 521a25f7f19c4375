/** Passing the blank form on to others. */
import { t } from '@/locale/lookup'
import type { Ref } from 'vue'
import { whileLoading } from '@/phone/layers/feedback'
import { onSharePage } from '@/phone/pages'
import { useAction } from '@/ui/use-action'
import {
  MDAC_SHARE_THUMB,
  mdacFormSharePayload,
  mdacHelpSubmitSharePayload,
  shareMdacToWechat,
} from '../share/mdac-shares'
import { drawMdacFormShareCard } from '../share/share-cards'
import { useShareImage } from '../share/use-share-image'

interface Options {
  /** Where the picture of the page begins. */
  start: () => Element | null
  canvas: () => HTMLCanvasElement
  /** After filling in for an inviter, the page's card asks for help with submitting. */
  asksForHelp: Ref<boolean>
}

function blankFormCard() {
  const [enter, select] = [t('arrivalForm.enter'), t('arrivalForm.select')]
  return {
    title: t('arrivalForm.mdacArriveCard'),
    subtitle: t('arrivalForm.malaysiaArrivalCard'),
    fields: [
      { label: t('arrivalForm.name'), hint: enter },
      { label: t('arrivalForm.passportNo'), hint: enter },
      { label: t('arrivalForm.arrival'), hint: select },
      { label: t('arrivalForm.departure'), hint: select },
      { label: t('arrivalForm.flightNo'), hint: enter },
      { label: t('arrivalForm.address'), hint: enter },
    ],
  }
}

export function useFormShare({ start, canvas, asksForHelp }: Options) {
  const draw = () => drawMdacFormShareCard(canvas(), blankFormCard())
  const { shareImage, isCapturing, refreshShareImage } = useShareImage({ name: 'mdac', start, draw })
  const { act } = useAction()

  const blankFormPayload = () => ({ ...mdacFormSharePayload(), imageUrl: shareImage.value || undefined })
  onSharePage(() =>
    asksForHelp.value ? { ...mdacHelpSubmitSharePayload(), imageUrl: MDAC_SHARE_THUMB } : blankFormPayload(),
  )

  async function share(): Promise<void> {
    await whileLoading(t('arrivalForm.preparing'), () => refreshShareImage({ captureScreen: true }))
    await shareMdacToWechat(blankFormPayload())
  }

  const shareBlankForm = () => act(share, { failed: t('arrivalForm.shareFailed'), toast: { duration: 2800 } })

  return { isCapturing, shareBlankForm }
}
