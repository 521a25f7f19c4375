const OPENINGS = 9

/**
 * `start`: from the tap on a school's card until its page moves. `task`: the longest one until it has come to rest.
 * @param {import('playwright-core').Page} page the home page of a slow phone
 */
export async function measureSlide(page) {
  await page.waitForSelector('[id^=home-inst-]')
  // Until then the app is busy with its start.
  await page.waitForTimeout(3000)
  /** @type {{ start: number, task: number }[]} */
  const openings = []
  for (let index = 0; index < OPENINGS; index++) {
    const card = page.locator('[id^=home-inst-]').nth(index % 5)
    await card.scrollIntoViewIfNeeded()
    await page.waitForTimeout(600)
    const opening = page.evaluate(watchOpening)
    await card.locator('h3').tap()
    openings.push(await opening)
    await page.goBack()
    await page.waitForTimeout(900)
  }
  return openings
}

/** Runs in the page. @returns {Promise<{ start: number, task: number }>} milliseconds */
function watchOpening() {
  return new Promise(resolve => {
    /** @type {number[]} */
    const tasks = [0]
    const observer = new PerformanceObserver(list => tasks.push(...list.getEntries().map(({ duration }) => duration)))
    observer.observe({ type: 'longtask' })
    const layer = /** @type {HTMLElement} */ (document.querySelector('.slide'))
    const tapped = (/** @type {Event} */ { timeStamp }) => {
      let start = 0
      const look = () => {
        const { left, width } = layer.getBoundingClientRect()
        if (left < width) start ||= performance.now() - timeStamp
        if (left > 0) return requestAnimationFrame(look)
        setTimeout(() => {
          observer.disconnect()
          resolve({ start, task: Math.max(...tasks) })
        }, 100)
      }
      requestAnimationFrame(look)
    }
    addEventListener('touchend', tapped, { once: true, capture: true })
  })
}
