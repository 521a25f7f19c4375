/* Finishes requests of pages that have closed meanwhile. src/phone/closing.ts hands them over. */
addEventListener('message', event => event.waitUntil(send(event.data, event.ports[0])))

async function send({ url, options }, page) {
  try {
    const answer = await fetch(url, options)
    page.postMessage({ statusCode: answer.status, headers: [...answer.headers], data: await answer.text() })
  } catch {
    page.postMessage(null)
  }
}
