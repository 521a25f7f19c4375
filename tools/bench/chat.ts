/** A conversation of 600 messages: scrolling back through it, opening it from the cache, and sending into it. */
import { longestTaskDuring, repeat, report, scrollBy, START_UP_MS, timeFromTap, type Bench } from '../bench-kit'

/** The long conversation is the first one of the demo content. */
const CHAT = '#/subPkgExtra/customer-chat/customer-chat?conversationId=1&asAgent=1'

/**
 * The three parts build on each other: each leaves the conversation open for the next one.
 */
export default async function ({ open, signInAs }: Bench) {
  await signInAs('agent')
  const page = await open('/', START_UP_MS)
  // Tapping a link that changes only the hash keeps the running app and what it holds in memory,
  // where another `open` would start it anew. Its fixed place keeps it within reach on both pages.
  await page.evaluate(href => {
    document.body.insertAdjacentHTML(
      'beforeend',
      `<a id="chat" style="position:fixed;top:0;right:0" href="${href}">chat</a>`,
    )
  }, CHAT)
  const link = page.locator('#chat')

  await link.tap()
  await page.waitForSelector('.talk')
  // Each round starts in the open conversation and ends by leaving it and tapping the link again,
  // outside the traced part.
  const tasks = await repeat(3, async () => {
    await page.waitForTimeout(1000)
    const task = await longestTaskDuring(page, async () => {
      // Swipes up until no `.older` element is left, so the number of swipes depends on how much
      // is still to load.
      while (await page.locator('.older').count()) await scrollBy(page, -3000)
    })
    await page.goBack()
    await page.waitForTimeout(900)
    await link.tap()
    return task
  })
  report('Longest task while scrolling back 600 messages', tasks, { target: 50 })

  const openings = await repeat(5, async () => {
    await page.goBack()
    await page.waitForTimeout(900)
    // The tap opens the conversation again, which the next round's `goBack` and the sending below
    // rely on.
    const ms = await timeFromTap(link, '.talk:last-child')
    await page.waitForTimeout(900)
    return ms
  })
  report('From a tap to the newest cached message', openings, { target: 300 })

  const sendings = await repeat(5, async () => {
    // The id is read before sending, so that `#id + .talk` matches only a message that comes right
    // after the one that was last. A plain `.talk` would match the old ones at once.
    const newest = await page.locator('.talk').last().getAttribute('id')
    await page.locator('.composer textarea').fill('好的，收到。')
    await page.waitForTimeout(600)
    return timeFromTap(page.getByRole('button', { name: '发送' }), `#${newest} + .talk`)
  })
  report('From a tap on Send until the text shows', sendings, { target: 100 })
}
