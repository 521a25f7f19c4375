/** Callers of a server, in a thread of their own: phones don't take its time for what they do with an answer. */
import { isMainThread, parentPort, Worker, workerData } from 'node:worker_threads'

/**
 * @typedef {{ path: string, body?: object }} Call
 * @typedef {{ url: string, token?: string, calls: readonly Call[] }} Calling
 */

/**
 * @param {string} url
 * @param {string} [token]
 * @param {object} [body]
 * @returns {Promise<number>} milliseconds
 */
export async function timeCall(url, token, body) {
  const start = performance.now()
  const answer = await fetch(encodeURI(url), {
    method: body ? 'POST' : 'GET',
    headers: {
      ...(token && { authorization: `Bearer ${token}` }),
      ...(body && { 'content-type': 'application/json' }),
    },
    body: body && JSON.stringify(body),
  })
  await answer.arrayBuffer()
  if (answer.status !== 200) throw new Error(`${url}: ${answer.status}`)
  return performance.now() - start
}

/**
 * Everybody calls again as soon as they have their answer, and begins anew after their last call.
 * @param {readonly Calling[]} everybody
 * @param {number} forMs
 * @returns {Promise<number[][]>} how long each call of each took
 */
export function callTogether(everybody, forMs) {
  const thread = new Worker(new URL(import.meta.url), { workerData: { everybody, forMs }, execArgv: [] })
  return new Promise((resolve, reject) => thread.once('message', resolve).once('error', reject))
}

if (!isMainThread && parentPort) {
  const { everybody, forMs } = /** @type {{ everybody: readonly Calling[], forMs: number }} */ (workerData)
  const end = performance.now() + forMs
  const times = everybody.map(async ({ url, token, calls }) => {
    const own = []
    for (let at = 0; performance.now() < end; at = (at + 1) % calls.length) {
      const { path, body } = /** @type {Call} */ (calls[at])
      own.push(await timeCall(url + path, token, body))
    }
    return own
  })
  parentPort.postMessage(await Promise.all(times))
}
