import type { InstitutionRecord } from '@/model/institution/institution'
import type { InstitutionAnswer, InstitutionListAnswer } from '@/model/institution/institution-answers'
import { CLASS_TYPE_OPTIONS } from '@/model/institution/options'
import { requireUser } from '../core/access'
import type { Stored } from '../core/documents'
import { oneOf, optional, readInput, wholeNumber } from '../core/input'
import { notFound } from '../core/problem'
import type { Routes } from '../core/services'
import { publishedReviews, recordFigures } from '../reviews/public-reviews'
import { Reviews, type Review } from '../reviews/records'
import { readContent } from './institution-contents'
import { changeOptions, withRenamedOption, type RenamedOption } from './option-libraries'
import { InstitutionOptions } from './option-library-records'
import { institutionScopes, publicRecordOf, publicRowOf } from './public-institutions'
import { InstitutionContents, Institutions, markChanged, markVersion, type Institution } from './records'

const routes: Routes = (app, { db }) => {
  const institutions = db.collection(Institutions)
  const contents = db.collection(InstitutionContents)
  /** Everybody who opens the app asks for all rows, and they seldom change. */
  const rows = new Map<number, { readonly updatedAt: number; readonly row: InstitutionRecord }>()

  function rowOf({ id, updatedAt }: Stored<Institution>): InstitutionRecord {
    const known = rows.get(id)
    if (known?.updatedAt === updatedAt) return known.row
    const row = publicRowOf(readContent(db, id, 'published') ?? {})
    rows.set(id, { updatedAt, row })
    return row
  }

  /** What the record itself doesn't know. */
  function addedFields({ id, updatedAt, merchantUid, csConfig }: Stored<Institution>, reviews: readonly Review[]) {
    return {
      id,
      ...recordFigures(reviews),
      institutionCsEnabled: merchantUid !== null && csConfig?.enabled !== false,
      updatedAt: new Date(updatedAt).toISOString(),
    }
  }

  function buildList(): InstitutionListAnswer {
    const reviews = publishedReviews(db)
    const list = institutions.find({ status: 'approved' }).map(institution => ({
      ...rowOf(institution),
      ...addedFields(
        institution,
        reviews.filter(({ institutionId }) => institutionId === institution.id),
      ),
    }))
    return { list }
  }

  let keptList: { readonly revision: number; readonly json: Buffer } | undefined

  app.get('/institutions/public', async (_request, reply) => {
    const revision = institutions.revision + db.collection(Reviews).revision
    if (keptList?.revision !== revision) keptList = { revision, json: Buffer.from(JSON.stringify(buildList())) }
    return reply.type('application/json; charset=utf-8').send(keptList.json)
  })

  app.get('/institutions/public/:id', async ({ params, query }) => {
    const { id } = readInput(params, { id: wholeNumber() })
    const { scope } = readInput(query, { scope: optional(oneOf(institutionScopes)) })
    const institution = institutions.first({ id, status: 'approved' })
    const content = institution && readContent(db, id, 'published')
    if (!content) throw notFound()
    const reviews = publishedReviews(db, { institutionId: id })
    return {
      institution: { ...publicRecordOf(content, scope ?? 'full'), ...addedFields(institution, reviews) },
    } satisfies InstitutionAnswer
  })

  const readOptions = () => ({ ...db.read(InstitutionOptions), classTypeOptions: CLASS_TYPE_OPTIONS })

  app.get('/institutions/app-options', async () => readOptions())

  app.patch('/admin/app-options', async request => {
    const { libraries, renamed } = changeOptions(db.read(InstitutionOptions), request.body)
    db.transaction(() => {
      db.write(InstitutionOptions, libraries)
      if (renamed) followRename(renamed, requireUser(request).id)
    })
    return readOptions()
  })

  function followRename(renamed: RenamedOption, uid: number): void {
    for (const { id, institutionId, version, content } of contents.find()) {
      const followed = withRenamedOption(content, renamed)
      if (followed === content) continue
      contents.update(id, each => (each.content = followed))
      institutions.update(institutionId, institution => {
        markVersion(institution, version, uid)
        markChanged(institution)
      })
    }
  }
}

export default routes
