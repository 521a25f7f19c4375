import type { Page } from 'playwright-core'

/** Voices have no element in the page. Gives how many are sounding. */
export async function listen(page: Page): Promise<() => Promise<number>> {
  const voices = await page.evaluateHandle(() => {
    const started = new Set<HTMLMediaElement>()
    const { play } = HTMLMediaElement.prototype
    HTMLAudioElement.prototype.play = function () {
      started.add(this)
      return play.call(this)
    }
    return started
  })
  return () => voices.evaluate(started => [...started].filter(({ paused }) => !paused).length)
}
