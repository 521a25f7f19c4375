/** What runs in the threads of "background.ts": the functions of one module, called by name. */
import { parentPort, workerData } from 'node:worker_threads'
import { register } from 'tsx/esm/api'

register()
const functions = await import(workerData)

parentPort?.on('message', async ({ name, input }) => {
  try {
    const output = await functions[name](...input)
    // What fills its memory alone moves over; all else is copied.
    const memory = output instanceof Uint8Array && output.buffer instanceof ArrayBuffer ? output.buffer : null
    parentPort?.postMessage({ output }, memory && memory.byteLength === output.length ? [memory] : [])
  } catch (error) {
    parentPort?.postMessage({ fault: String(error), code: /** @type {NodeJS.ErrnoException} */ (error).code })
  }
})
