/** A sync while the profile tab is shown, with every demo school and service a favourite and the history full. */
import type { HubListAnswer } from '@/model/hub/hub-answers'
import { HUB_SUB_MODULES } from '@/model/hub/hub-tables'
import { buildHomeInstitutionCard } from '@/model/institution/home/home-card'
import type { InstitutionListAnswer } from '@/model/institution/institution-answers'
import { demoAccounts, demoPassword } from '../../server/demo/accounts'
import { longestTaskDuring, repeat, report, START_UP_MS, type Bench } from '../bench-kit'

const SYNC = '/user/content-records/sync'

export default async function ({ serverUrl, phone, signInAs, open }: Bench) {
  const get = async <Answer>(path: string) => (await (await fetch(serverUrl + path)).json()) as Answer
  // With `failOnStatusCode` a refused request rejects, so the measurement ends instead of timing a
  // sync without its data.
  const post = async (path: string, data: object, headers = {}) =>
    (await phone.request.post(serverUrl + path, { data, headers, failOnStatusCode: true })).json()

  const cards = (await get<InstitutionListAnswer>('/institutions/public')).list.map(each =>
    buildHomeInstitutionCard(each, 0, { locale: 'zh-Hans' }),
  )
  // The card's fields stand both at the top of the record and whole under `card`. `type` comes
  // last, so that no field of the card can replace it.
  const records: object[] = cards.map(card => ({ ...card, card, type: 'institution' }))
  for (const [sub, kind] of Object.entries(HUB_SUB_MODULES)) {
    const { list } = await get<HubListAnswer>(`/hub/public?module=${kind!.module}&sub=${sub}`)
    records.push(
      ...list.map(({ id, title, subtitle, cover_image }) => ({ type: 'hub', id, sub, title, subtitle, cover_image })),
    )
  }

  const account = { countryCode: 'CN', phone: demoAccounts.parent.phone, password: demoPassword }
  // Signs in to the same account under another device id. The token belongs to that session, apart
  // from the one that `signInAs` opens in the app.
  const { token } = await post('/auth/password/login', { ...account, deviceId: 'other', deviceLabel: 'Tablet' })

  /** The worst case: both lists come back and are written anew. */
  function changeOnOtherPhone(): Promise<unknown> {
    // The times are taken anew at every call, so each round sends newer records than the round
    // before.
    const favorites = records.map(record => ({ ...record, favoritedAt: Date.now(), viewedAt: Date.now() }))
    const rest = { removedFavorites: [], removedHistory: [], clearHistory: false, historyClearedAt: 0 }
    // All records go out as favourites, but only the first 50 of them as history.
    return post(SYNC, { favorites, history: favorites.slice(0, 50), ...rest }, { authorization: `Bearer ${token}` })
  }

  // The account is filled before the app signs in, so the rounds below change full lists and do
  // not fill empty ones.
  await changeOnOtherPhone()
  // An init script works only in pages that load after it is added, so this has to come before the
  // first `open`.
  await phone.addInitScript(sendTextsAsFiles)
  await signInAs('parent')
  const page = await open('/#/pages/mine/mine', 3 * START_UP_MS)
  const times = await repeat(5, async () => {
    await changeOnOtherPhone()
    return longestTaskDuring(page, async () => {
      // Listening starts before the visibility changes, since an answer that came earlier would be
      // missed and the wait would time out.
      const answered = page.waitForResponse(`**${SYNC}`)
      // The tab syncs whenever the app comes to the front.
      for (const state of ['hidden', 'visible']) await page.evaluate(setVisibility, state)
      await answered
      // The trace runs on for two seconds, so that it also holds the work that follows the answer.
      await page.waitForTimeout(2000)
    })
  })
  report(`Longest task in a sync of ${records.length} favourites`, times, { target: 50 })
}

/** Playwright makes a copy of each text that is sent, in the page's own time. It leaves files alone. */
function sendTextsAsFiles(): void {
  const { send } = XMLHttpRequest.prototype
  XMLHttpRequest.prototype.send = function (body) {
    // Only strings are wrapped. Other bodies, and a missing one, pass through as they are.
    send.call(this, typeof body === 'string' ? new Blob([body]) : body)
  }
}

function setVisibility(state: string): void {
  // An own property hides the getter that `document` inherits. It has to be configurable, because
  // the next call defines it again.
  Object.defineProperty(document, 'visibilityState', { value: state, configurable: true })
  document.dispatchEvent(new Event('visibilitychange'))
}
