import type { FastifyInstance, FastifyReply, FastifyRequest, RouteHandlerMethod, RouteShorthandOptions } from 'fastify'
import type { Call, Sent } from '@/base/calls'

interface Parts<Fields> {
  Params: Sent<Fields>
  Querystring: Sent<Fields>
  Body: Sent<Fields>
}

type Handler<Fields, Answer> = (
  request: FastifyRequest<Parts<Fields>>,
  reply: FastifyReply,
) => Promise<NoInfer<Answer> | FastifyReply>

/** Answers a call that phones know, too. `readInput` then takes only fields that they send. */
export function on<Fields, Answer>(
  app: FastifyInstance,
  call: Call<Fields, Answer>,
  ...rest: [Handler<Fields, Answer>] | [RouteShorthandOptions, Handler<Fields, Answer>]
): void {
  const { method, path: url } = call
  const handler = rest.at(-1) as RouteHandlerMethod
  app.route({ ...(rest.length > 1 && (rest[0] as RouteShorthandOptions)), method, url, handler })
}
