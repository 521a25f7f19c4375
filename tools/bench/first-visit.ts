/** A first visit on a slow line: 1.6 Mbit/s, 150 ms for each request. */
import { report, type Bench } from '../bench-kit'

/**
 * Opens its page itself, because the limits must be set before the first request.
 */
export default async function ({ phone, serverUrl }: Bench) {
  const page = await phone.newPage()
  const line = await phone.newCDPSession(page)
  await line.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await line.send('Network.enable')
  // Throughput is in bytes per second: 200,000 × 8 gives the 1.6 Mbit/s.
  await line.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: 150,
    downloadThroughput: 200_000,
    uploadThroughput: 90_000,
  })
  await page.goto(serverUrl, { waitUntil: 'commit' })
  // Gives false or 0 until the picture has a width, then the milliseconds since the navigation
  // began.
  const shownAt = await page.waitForFunction(
    () => document.querySelector<HTMLImageElement>('article img')?.naturalWidth && performance.now(),
  )
  report('First visit to the first school’s picture', Number(await shownAt.jsonValue()), { target: 1500 })
}
