/** Callers of a server, in a thread of their own: phones don't take its time for what they do with an answer. */
import { setTimeout } from 'node:timers/promises'
import { isMainThread, parentPort, Worker, workerData } from 'node:worker_threads'

/**
 * @typedef {{ path: string, method?: string, body?: string | Blob }} Call  as JSON, or as what the blob is
 * @typedef {object} Calling
 * @property {string} url
 * @property {string} [token]
 * @property {string} [address]  calls from there through a proxy, which opens a new connection each time
 * @property {number} [restMs]  about so long after each answer
 * @property {boolean} [isGreedy]  whose calls may be refused
 * @property {readonly Call[]} calls
 */

/**
 * @param {Omit<Calling, 'calls' | 'restMs'>} caller
 * @param {Call} call
 * @returns {Promise<number>} milliseconds
 */
export async function timeCall({ url, token, address, isGreedy }, { path, method, body }) {
  const start = performance.now()
  try {
    const answer = await fetch(encodeURI(url + path), {
      method: method ?? (body ? 'POST' : 'GET'),
      headers: {
        ...(token && { authorization: `Bearer ${token}` }),
        ...(address && { 'x-forwarded-for': address, connection: 'close' }),
        ...(typeof body === 'string' && { 'content-type': 'application/json' }),
      },
      body,
    })
    await answer.arrayBuffer()
    if (answer.status !== 200) throw new Error(`${path}: ${answer.status}`)
  } catch (error) {
    if (!isGreedy) throw error
  }
  return performance.now() - start
}

/**
 * Everybody calls again as soon as they have their answer and have rested, and begins anew after their last call.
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
  const times = everybody.map(async ({ restMs = 0, calls, ...caller }) => {
    const own = []
    for (let at = 0; performance.now() < end; at = (at + 1) % calls.length) {
      own.push(await timeCall(caller, /** @type {Call} */ (calls[at])))
      if (restMs) await setTimeout(restMs * (0.5 + Math.random()))
    }
    return own
  })
  parentPort.postMessage(await Promise.all(times))
}
