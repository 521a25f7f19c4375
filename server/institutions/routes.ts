import { createHash } from 'node:crypto'
import type {
  InstitutionAnswer,
  InstitutionCardsAnswer,
  InstitutionListAnswer,
} from '@/model/institution/institution-answers'
import { CLASS_TYPE_OPTIONS } from '@/model/institution/options'
import { requireUser } from '../core/access'
import type { Documents, Stored } from '../core/documents'
import { flag, oneOf, optional, readInput, text, wholeNumber } from '../core/input'
import { notFound } from '../core/problem'
import type { Routes } from '../core/services'
import { countAllStars, countStars, recordFigures, type StarCount } from '../reviews/public-reviews'
import { Reviews } from '../reviews/records'
import { deriveFromContent, readContent } from './institution-contents'
import { changeOptions, withRenamedOption, type RenamedOption } from './option-libraries'
import { InstitutionOptions } from './option-library-records'
import { institutionScopes, publicCardOf, publicRecordOf, publicRowOf } from './public-institutions'
import {
  InstitutionContents,
  Institutions,
  markChanged,
  markVersion,
  type Institution,
  type InstitutionContentVersion,
} from './records'

const rowOf = ({ content }: InstitutionContentVersion) => publicRowOf(content)
const cardOf = ({ content }: InstitutionContentVersion) => publicCardOf(content)

/** What the record itself doesn't know. */
function addedFields({ id, updatedAt, merchantUid, csConfig }: Stored<Institution>, stars: readonly StarCount[] = []) {
  return {
    id,
    ...recordFigures(stars),
    institutionCsEnabled: merchantUid !== null && csConfig?.enabled !== false,
    updatedAt: new Date(updatedAt).toISOString(),
  }
}

function listOf(db: Documents, make: typeof rowOf): InstitutionListAnswer {
  const stars = countAllStars(db, 'institutionId')
  const found = db.collection(Institutions).find({ status: 'approved' })
  const list = found.map(institution => ({
    ...deriveFromContent(db, institution.id, ['published'], make),
    ...addedFields(institution, stars.get(institution.id)),
  }))
  return { list }
}

/** For phones with an earlier version of the app. */
const rowsAsJson = (db: Documents) => Buffer.from(JSON.stringify(listOf(db, rowOf)))

/** Everybody who opens the app asks for them, and they seldom change. */
function cardsAsJson(db: Documents) {
  const list = JSON.stringify(listOf(db, cardOf).list)
  const revision = createHash('sha1').update(list).digest('base64url')
  return { revision, json: Buffer.from(`{"revision":"${revision}","list":${list}}`) }
}

const routes: Routes = (app, { db }) => {
  const institutions = db.collection(Institutions)
  const contents = db.collection(InstitutionContents)

  app.get('/institutions/public', async ({ query }, reply) => {
    const { cards, known } = readInput(query, { cards: optional(flag()), known: optional(text()) })
    reply.type('application/json; charset=utf-8')
    if (!cards) return reply.send(db.keepUntilChange([Institutions, Reviews], rowsAsJson))
    const { revision, json } = db.keepUntilChange([Institutions, Reviews], cardsAsJson)
    return reply.send(known === revision ? ({ revision, isUnchanged: true } satisfies InstitutionCardsAnswer) : json)
  })

  app.get('/institutions/public/:id', async ({ params, query }) => {
    const { id } = readInput(params, { id: wholeNumber() })
    const { scope } = readInput(query, { scope: optional(oneOf(institutionScopes)) })
    const institution = institutions.first({ id, status: 'approved' })
    const content = institution && readContent(db, id, 'published')
    if (!content) throw notFound()
    const stars = countStars(db, { institutionId: id })
    return {
      institution: { ...publicRecordOf(content, scope ?? 'full'), ...addedFields(institution, stars) },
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
