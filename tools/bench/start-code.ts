/** The scripts and styles that are fetched until the home list is shown. */
import { report, type Bench } from '../bench-kit'

export default async function ({ phone, serverUrl }: Bench) {
  const page = await phone.newPage()
  const network = await phone.newCDPSession(page)
  const code = new Set<string>()
  let bytes = 0
  network.on('Network.responseReceived', ({ type, requestId }) => {
    // The type comes with the response but the full size only when loading has finished, so the
    // request id links the two events.
    if (type === 'Script' || type === 'Stylesheet') code.add(requestId)
  })
  network.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    // This length counts the bytes as they were sent, before they are decompressed.
    if (code.has(requestId)) bytes += encodedDataLength
  })
  // Has to come before the page is opened, or the first files would be missed.
  await network.send('Network.enable')
  await page.goto(serverUrl)
  await page.waitForFunction(() => performance.getEntriesByName('home list').length > 0)
  report('Code of the first start, compressed', bytes / 1024, { target: 250, unit: 'KB' })
}
