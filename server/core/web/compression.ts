import { promisify } from 'node:util'
import { brotliCompress, constants, gzip } from 'node:zlib'
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'

export type Encoding = 'br' | 'gzip' | 'identity'

/** A smaller answer fits into one packet as it is. */
const WORTH_COMPRESSING = 1400

export function encodingFor({ headers }: FastifyRequest): Encoding {
  const accepted = String(headers['accept-encoding'])
  return accepted.includes('br') ? 'br' : accepted.includes('gzip') ? 'gzip' : 'identity'
}

/** How small each kind gets. A file of the app is packed once for all; above 5, a long list would take seconds. */
const QUALITY = { answer: 4, keptAnswer: 5, file: 11 }

export async function compress(text: Buffer | string, encoding: Encoding, kind: keyof typeof QUALITY): Promise<Buffer> {
  if (encoding === 'identity') return Buffer.from(text)
  // Between two pieces the work waits for the server's next free moment. So a long text is packed in one.
  const chunkSize = Math.max(constants.Z_DEFAULT_CHUNK, Math.ceil(text.length / 4))
  if (encoding === 'gzip') return promisify(gzip)(text, { chunkSize })
  return promisify(brotliCompress)(text, {
    chunkSize,
    params: { [constants.BROTLI_PARAM_QUALITY]: QUALITY[kind] },
  })
}

/** An answer that is kept, see `Documents.keepUntilChange`, and sent by `sendJson`. */
export const toJson = (answer: object): Buffer => Buffer.from(JSON.stringify(answer))

export function sendJson(reply: FastifyReply, json: Buffer): FastifyReply {
  return reply.type('application/json; charset=utf-8').send(json)
}

/** Compresses JSON answers. A route that sends the same buffer again and again has it compressed only once. */
export function compressAnswers(app: FastifyInstance): void {
  const kept = new WeakMap<Buffer, Partial<Record<Encoding, Promise<Buffer>>>>()

  app.addHook('onSend', async (request, reply, payload) => {
    const isJson = String(reply.getHeader('content-type')).startsWith('application/json')
    const isWhole = typeof payload === 'string' || Buffer.isBuffer(payload)
    if (!isJson || !isWhole || payload.length < WORTH_COMPRESSING || reply.hasHeader('content-encoding')) return payload
    reply.header('vary', 'accept-encoding')
    const encoding = encodingFor(request)
    if (encoding === 'identity') return payload
    reply.header('content-encoding', encoding)
    if (typeof payload === 'string') return compress(payload, encoding, 'answer')
    const forms = kept.get(payload) ?? {}
    kept.set(payload, forms)
    return (forms[encoding] ??= compress(payload, encoding, 'keptAnswer'))
  })
}
