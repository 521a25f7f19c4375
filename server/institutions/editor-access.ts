import type { FastifyRequest } from 'fastify'
import type { Sent } from '@/base/calls'
import type { UserRole } from '@/model/account/roles'
import { requireUser } from '../core/access'
import type { Documents, Stored } from '../core/documents'
import { readInput, wholeNumber } from '../core/input'
import { forbidden, notFound } from '../core/problem'
import { Institutions, type Institution } from './records'

/** The staff who edit schools. */
export const editors: readonly UserRole[] = ['supervisor', 'admin']

/** Its path names a school. */
export type SchoolRequest = FastifyRequest<{ Params: Sent<{ id: number | string }> }>

/** The one that the path names. Below "/merchant/" only what is the caller's own. */
export function editedInstitutionOf(request: SchoolRequest, db: Documents): Stored<Institution> {
  const { id } = readInput(request.params, { id: wholeNumber() })
  const institution = db.collection(Institutions).get(id)
  if (!institution) throw notFound()
  const isOwn = institution.merchantUid === requireUser(request).id
  if (request.routeOptions.url?.startsWith('/merchant/') && !isOwn) throw forbidden()
  return institution
}
