/** What the routes of this folder read from a request. */
import type { FastifyRequest } from 'fastify'
import type { Sent } from '@/base/calls'
import { requireUser } from '../core/access'
import type { Documents } from '../core/documents'
import { oneOf, optional, readInput, text, wholeNumber } from '../core/input'
import { ApiProblem } from '../core/problem'
import { AffiliateAgents } from './records'

/**
 * Looks the agent up by the signed-in user's uid together with status 'active', so a pending,
 * disabled or rejected agent gets the same 403 as somebody who never applied.
 */
export function requireActiveAgent(db: Documents, request: FastifyRequest) {
  const agent = db.collection(AffiliateAgents).first({ userUid: requireUser(request).id, status: 'active' })
  if (!agent) throw new ApiProblem(403, 'NOT_AN_AGENT', ['推广资格未开通', 'You are not an active promoter'])
  return agent
}

/** The newest first; without a status in the query, all. */
export function readListQuery<const Status extends string>(
  { query }: { query: Sent<{ status?: string; limit?: number }> },
  statuses: readonly Status[],
) {
  const { status, limit } = readInput(query, {
    status: optional(oneOf(statuses)),
    limit: optional(wholeNumber({ min: 1, max: 200 })),
  })
  // A single status is wrapped in a list, so callers can filter by a list either way. Paging runs
  // by id from the highest down, 50 rows unless the query asks for another number from 1 to 200.
  return { status: status ? [status] : statuses, paging: { order: '-id', limit: limit ?? 50 } as const }
}

export const readId = ({ params }: { params: Sent<{ id: number }> }): number =>
  readInput(params, { id: wholeNumber() }).id

/**
 * The reason may be left out; callers still get a string then, not undefined.
 */
export const readReason = ({ body }: { body: Sent<{ reason?: string }> }): string =>
  readInput(body, { reason: optional(text()) }).reason ?? ''

export const statusHasChanged = new ApiProblem(409, 'STATUS_CHANGED', [
  '状态已变化，请刷新后再试',
  'Its status has changed. Please reload',
])
