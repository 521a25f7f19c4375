/** Passing the blank form on to others. */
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
import { bi } from './field-texts'

interface Options {
  /** Where the picture of the page begins. */
  start: () => Element | null
  canvas: () => HTMLCanvasElement
  /** After filling in for an inviter, the page's card asks for help with submitting. */
  asksForHelp: Ref<boolean>
}

function blankFormCard() {
  const [enter, select] = [bi('请填写', 'Enter'), bi('请选择', 'Select')]
  return {
    title: bi('MDAC 入境卡', 'MDAC Arrive Card'),
    subtitle: bi('马来西亚入境资料填写', 'Malaysia arrival card'),
    fields: [
      { label: bi('姓名 Name', 'Name'), hint: enter },
      { label: bi('护照号码 Passport', 'Passport No.'), hint: enter },
      { label: bi('抵达日期 Arrival', 'Arrival'), hint: select },
      { label: bi('离境日期 Departure', 'Departure'), hint: select },
      { label: bi('航班/车次 Flight', 'Flight No.'), hint: enter },
      { label: bi('马来西亚地址 Address', 'Address'), hint: enter },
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
    await whileLoading(bi('准备分享…', 'Preparing…'), () => refreshShareImage({ captureScreen: true }))
    await shareMdacToWechat(blankFormPayload())
  }

  const shareBlankForm = () => act(share, { failed: bi('分享失败', 'Share failed'), toast: { duration: 2800 } })

  return { isCapturing, shareBlankForm }
}
