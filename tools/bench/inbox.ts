/** An agent's inbox of 200 conversations: how soon it stands, and what a new message costs. */
import type { WebSocketRoute } from 'playwright-core'
import type { CsInboxAnswer, CsInboxItem } from '@/model/chat/inbox-answers'
import { longestTaskDuring, repeat, report, START_UP_MS, timeFromTap, type Bench } from '../bench-kit'

const CONVERSATIONS = 200
const ROUNDS = 5

export default async function ({ phone, signInAs, open }: Bench) {
  let entries: CsInboxItem[] = []
  await phone.route('**/cs/agent/inbox?*', async route => {
    const { todayItems = [], historyItems = [], counts }: CsInboxAnswer = await (await route.fetch()).json()
    const real = [...todayItems, ...historyItems]
    // The 200 rows are made once, as copies of the real ones in turn with ids 1 to 200. Later
    // answers must give the changed list, not a new one.
    if (!entries.length)
      entries = Array.from({ length: CONVERSATIONS }, (_, at) => ({ ...real[at % real.length]!, id: at + 1 }))
    await route.fulfill({ json: { todayItems: entries.slice(0, 40), historyItems: entries.slice(40), counts } })
  })
  let socket: WebSocketRoute | undefined
  // This has to be set up before the page opens. The route does not connect to the server, so the
  // page gets its messages from this bench, through the socket kept here.
  await phone.routeWebSocket(/\/cs\/ws/, opened => (socket = opened))

  await signInAs('agent')
  const first = await open('/#/pages/customer-service/customer-service')
  await first.locator('.conversation').first().waitFor()
  await first.waitForTimeout(1500)
  const tasks = await repeat(ROUNDS, round =>
    longestTaskDuring(first, async () => {
      const lastPreview = `新消息 ${round}`
      // The last conversation comes to the front with a new text, so the count stays at 200. The
      // list must change before the socket speaks, because the message itself does not carry the
      // text: the page finds it in the next answer of the route above.
      entries = [{ ...entries.at(-1)!, lastPreview }, ...entries.slice(0, -1)]
      socket!.send(JSON.stringify({ type: 'inbox_update' }))
      await first.getByText(lastPreview).waitFor()
      await first.waitForTimeout(500)
    }),
  )
  await first.close()

  const times = await repeat(ROUNDS, async () => {
    const page = await open('/', START_UP_MS + 1500)
    const ms = await timeFromTap(page.locator('.tabbar > *').nth(1), '.conversation')
    await page.close()
    return ms
  })
  report('From the first tap on the tab to 200 conversations', times, { target: 300 })
  report('Longest task when a message comes', tasks, { target: 50 })
}
