/** Drags a photo across a gallery whose 48 places are all taken and all shown. */
import type { InstitutionEditAnswer } from '../../src/model/institution/audit/editor-answers'
import { middleOf, putFinger } from '../../e2e/support/finger'
import { longestTaskDuring, repeat, report, type Bench } from '../bench-kit'

export default async function ({ open, phone, signInAs }: Bench) {
  await signInAs('admin')
  // Takes the server's real answer and repeats its pictures until there are 48: with five of them,
  // place 7 gets picture 7 % 5 = 2. At least one picture is needed, or the places stay undefined.
  await phone.route(/\/admin\/institutions\/101(\?|$)/, async route => {
    const answer = (await (await route.fetch()).json()) as InstitutionEditAnswer
    const pictures = answer.draft!.images!.filter(Boolean)
    const images = Array.from({ length: 48 }, (_, index) => pictures[index % pictures.length])
    await route.fulfill({ json: { ...answer, draft: { ...answer.draft, images, galleryLabels: [] } } })
  })
  const page = await open('/#/subPkgAdmin/institution-edit/institution-edit?id=101&admin=1', 3000)
  await page.getByRole('tab', { name: '详情' }).tap()
  const photos = page.locator('#edit-anchor-gallery .photo')
  // Index 47 is the last of the 48 places, so the gallery is complete from here on.
  await photos.nth(47).waitFor()
  // Brings the middle of the drag into view, since a finger can reach only places that are on the
  // screen.
  await photos.nth(20).evaluate(photo => photo.scrollIntoView({ block: 'center' }))
  await page.waitForTimeout(3000)

  const times = await repeat(5, async () => {
    // Both places are measured anew in each round, before the trace starts, so this work does not
    // count.
    const [from, to] = [await middleOf(photos.nth(17)), await middleOf(photos.nth(25))]
    return longestTaskDuring(page, async () => {
      const finger = await putFinger(page, from)
      // The bin has to be there before the finger moves on.
      await page.locator('.foot.bin').waitFor()
      await finger.moveTo(to, 40)
      await finger.lift()
      // Keeps what happens after the drop inside the trace.
      await page.waitForTimeout(500)
    })
  })
  report('The longest task while a photo is dragged in a full gallery', times, { target: 50 })
}
