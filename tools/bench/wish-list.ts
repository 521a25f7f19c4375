/** The wish list's tab with a hundred lines, each with the whole card of its school. */
import { buildHomeInstitutionCard } from '@/model/institution/home/home-card'
import type { InstitutionRecord } from '@/model/institution/institution'
import { storeWishList } from '../../e2e/support/wish-list'
import { demoAccounts } from '../../server/demo/accounts'
import { repeat, report, START_UP_MS, timeFromTap, type Bench } from '../bench-kit'

const CHOICE = { classKey: 'kids', classLabel: '少儿班', tuitionPeriod: '4周', priceText: 'RM:2950' }

export default async function ({ serverUrl, signInAs, open }: Bench) {
  const { list } = (await (await fetch(`${serverUrl}/institutions/public`)).json()) as { list: InstitutionRecord[] }
  // The schools are used in turn until there are 100 lines. The product ids run from 1 to 100, so
  // two lines with the same school are still different products.
  const lines = Array.from({ length: 100 }, (_, index) => {
    const card = buildHomeInstitutionCard(list[index % list.length], 0, { locale: 'zh-Hans' })!
    // The card's fields lie in the line itself and once more under `card`. What follows replaces
    // fields of the same name, so the order of the spreads matters.
    return { ...card, card, ...CHOICE, type: 'institution', productId: index + 1, title: card.nameZh }
  })
  await signInAs('parent')
  // The lines are stored through an open page of the signed-in parent, which is closed before the
  // timing, so that the measured pages start with the list in place.
  const arranging = await open('/')
  await storeWishList(arranging, demoAccounts.parent.id, lines)
  await arranging.close()

  const times = await repeat(5, async () => {
    const page = await open('/', 2 * START_UP_MS)
    // Covered pages can stay in the document with a tab bar of their own, so the selector leaves
    // them out and taps the one in front.
    const ms = await timeFromTap(page.locator('.page:not([class*=covered]) .tabbar').getByText('清单'), '.record')
    await page.close()
    return ms
  })
  report('From a tap to a wish list of 100 lines', times, { target: 200 })
}
