/*
 * Gathers the words printed on the cards of the home tab, then searches for each one from a
 * different section and expects its card to turn up, in both languages. collectWords supplies the
 * list, and searchFor works through it inside the browser and returns the misses. A separate test
 * checks that submitting again reaches schools the loaded list does not have.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { apiAs, frontPage, openPhone, startOwnServer } from '../support/harness'

interface Found {
  section: number
  title: string
  word: string
}

/** Runs in the browser. More cards join the list as it is drawn, so it waits by frames: a busy machine draws few. */
async function scrollToLastCard(area: Element): Promise<void> {
  // Starting at -1 forces a first round. The loop ends when a round of 25 frames has added no
  // height.
  for (let height = -1; height !== area.scrollHeight;) {
    height = area.scrollHeight
    area.scrollTo(0, height)
    for (let frame = 0; frame < 25; frame++) await new Promise(requestAnimationFrame)
  }
}

/** Every word on a card of the home tab, with the first card that has it. Numbers and their captions are no words. */
async function collectWords(page: Page): Promise<Found[]> {
  // Keyed by word, so a word found on several cards is searched for once, with the first of them
  // as its target.
  const words = new Map<string, Found>()
  for (let section = 0; section < 5; section++) {
    await frontPage(page).locator('.kinds [role=tab]').nth(section).tap()
    for (const kind of [0, 1]) {
      await frontPage(page).locator('.hub .body [role=tab]').nth(kind).tap()
      await frontPage(page).locator('article:visible h3').first().waitFor()
      const cards = frontPage(page).locator('article:visible:has(h3)')
      const area = frontPage(page).locator('.page-scroll').first()
      // Has to come before the cards are read, or those not yet drawn would be left out.
      await area.evaluate(scrollToLastCard)
      const printed = await cards.evaluateAll(all =>
        all.map(card => ({
          title: card.querySelector('h3')!.textContent!.trim(),
          words: [...card.querySelectorAll('h3, .mini, .tag, .line.soft, .what > b, .slogan, .facts > span')].map(
            each => each.textContent!.trim(),
          ),
        })),
      )
      for (const { title, words: texts } of printed) {
        // Skips text with a digit and text of at most one character: "4周" and "" are dropped, "住宿"
        // stays.
        for (const word of texts)
          if (!/\d|^.?$/.test(word) && !words.has(word)) words.set(word, { section, title, word })
      }
      await area.evaluate(element => element.scrollTo(0, 0))
    }
  }
  return [...words.values()]
}

/** Types the word while another section is open, and looks through what is found for the card. Gives those that it misses. */
function searchFor(page: Page, words: readonly Found[], more: string): Promise<string[]> {
  // The whole search is one call into the browser, which spares a round trip for every step of
  // every word.
  return page.evaluate(
    async ([words, more]) => {
      const front = [...document.querySelectorAll<HTMLElement>('.page')].find(each => each.querySelector('.hub'))!
      const all = <T extends HTMLElement>(selector: string) => [...front.querySelectorAll<T>(selector)]
      const rest = (ms: number) => new Promise(done => setTimeout(done, ms))
      const field = front.querySelector<HTMLInputElement>('input[type=search]')!
      // Setting a value by script fires no event, so the input event is sent by hand.
      const type = (value: string) =>
        Object.assign(field, { value }).dispatchEvent(new Event('input', { bubbles: true }))
      const hasCard = (title: string) =>
        all('article h3').some(each => each.textContent!.trim() === title && each.checkVisibility())
      const missed: string[] = []
      for (const { section, title, word } of words) {
        type('')
        await rest(0)
        // Section 0 starts from tab 1 and the others from tab 0, so the search does not begin in
        // the card's own section.
        all('.kinds [role=tab]')[section ? 0 : 1]!.click()
        type(word)
        // Fires the submit event as Enter would; a plain submit() would skip it.
        field.form!.requestSubmit()
        const end = performance.now() + 5000
        for (let look = 1; !hasCard(title) && performance.now() < end; look++) {
          // More cards join the list as it scrolls, and then there are the other sections.
          front.querySelector('.page-scroll')!.scrollTo(0, 1e6)
          await rest(30)
          // Every eighth look, after at least 240 ms of waiting, the button for the other sections
          // is pressed if it is there.
          if (look % 8 === 0)
            all('main button:enabled')
              .find(each => each.textContent!.includes(more))
              ?.click()
        }
        if (!hasCard(title)) missed.push(`${word} (${title})`)
      }
      return missed
    },
    [words, more] as const,
  )
}

test.each([
  ['zh-CN', '查找其他板块'],
  ['en-US', 'Search other sections'],
])(
  'in %s, every word on a card finds that card from another section',
  async (locale, more) => {
    const page = await openPhone({ locale })
    const words = await collectWords(page)
    // Without this floor an empty collection would pass, since no words means no misses.
    expect(words.length).toBeGreaterThan(150)
    expect(await searchFor(page, words, more)).toEqual([])
  },
  240_000,
)

test('a submitted search finds a school that went online after the list was loaded', async () => {
  // Putting a school online changes the data, so the test keeps to a server of its own.
  const server = await startOwnServer()
  const page = await openPhone({ server })
  const field = frontPage(page).locator('input[type=search]')
  const submit = () => field.press('Enter')

  await field.fill('Monsoon')
  await submit()
  await page.getByText('全部板块都没有匹配的内容').waitFor()
  await apiAs('admin', server).patch('/admin/institutions/128/online')
  // The word is not typed again: the submit alone must fetch what the loaded list lacks.
  await submit()
  await frontPage(page).getByText('Monsoon English Academy').first().waitFor()
})
