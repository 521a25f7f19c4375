import { nextTick, ref } from 'vue'
import { latestOnly } from '@/base/latest'
import { writeLogLine } from '@/base/log'
import { sleepMs } from '@/base/timers'
import { capturePage } from '@/phone/capture/page-capture'

interface ShareImageOptions {
  /** For the log. */
  name: string
  /** Where the photographed area begins. */
  start: () => Element | null
  /** The drawn card that stands in for the photo. */
  draw: () => Promise<string>
}

/**
 * The picture with which a page is shared. It goes to other people: while `isCapturing`, the page hides its top bar
 * and everything personal.
 */
export function useShareImage({ name, start, draw }: ShareImageOptions) {
  const shareImage = ref('')
  const isCapturing = ref(false)
  const latest = latestOnly()

  async function capturePageShareImage(): Promise<string> {
    isCapturing.value = true
    try {
      await nextTick()
      await sleepMs(80)
      const top = Math.max(0, Math.floor(start()?.getBoundingClientRect().top ?? 0))
      return await capturePage({ top, width: 1000, height: 800 })
    } catch (error) {
      writeLogLine('warn', name, 'page capture', error)
      return ''
    } finally {
      isCapturing.value = false
    }
  }

  /** When it fails, the previous picture stays. */
  async function refreshShareImage({ captureScreen = false } = {}): Promise<void> {
    const isCurrent = latest.begin()
    try {
      const path = (captureScreen && (await capturePageShareImage())) || (await draw())
      if (isCurrent()) shareImage.value = path
    } catch (error) {
      writeLogLine('warn', name, 'share image', error)
    }
  }

  return { shareImage, isCapturing, refreshShareImage }
}
