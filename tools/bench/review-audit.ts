/** The workbench's review panel with a full page of reviews, each with a video, a voice and pictures. */
import type { AuditReviewListAnswer } from '@/model/reviews/audit-answers'
import { longestTaskDuring, repeat, report, scrollBy, START_UP_MS, timeFromTap, type Bench } from '../bench-kit'

export default async function ({ signInAs, open, phone }: Bench) {
  await signInAs('admin')
  let fullPage: AuditReviewListAnswer | undefined
  await phone.route('**/admin/institution-user-reviews?*', async route => {
    if (!fullPage) {
      const { list } = (await (await route.fetch()).json()) as {
        list: (AuditReviewListAnswer['list'][0] & { audioUrl: unknown })[]
      }
      // The first review with a voice is the pattern for the whole page.
      const withMedia = list.find(({ audioUrl }) => audioUrl)!
      // The fifty copies differ in their ids, 9000 to 9049, so that they count as separate
      // reviews. The answer is kept, and later requests get it without a call to the server.
      fullPage = { list: Array.from({ length: 50 }, (_, index) => ({ ...withMedia, id: 9000 + index })), count: 50 }
    }
    await route.fulfill({ json: fullPage })
  })
  const page = await open('/#/subPkgAdmin/admin-workbench/admin-workbench', START_UP_MS)
  const tab = (name: string) => page.getByRole('tab', { name })
  const times = await repeat(5, async () => {
    // Leaves the panel first, so that each timed tap has to bring it up again.
    await tab('会话审核').tap()
    await page.waitForTimeout(2000)
    return timeFromTap(tab('评价审核'), '.audit-review .shots')
  })
  report('From a tap to a page of 50 reviews', times, { target: 300 })

  // Counting starts at 0, so this is the fiftieth review. It has to be in the document but not in
  // view; without this wait the scroll could begin on a shorter list.
  await page.locator('.audit-review').nth(49).waitFor({ state: 'attached' })
  report('Longest task while it scrolls', await longestTaskDuring(page, () => scrollBy(page, 12_000)), { target: 50 })
}
