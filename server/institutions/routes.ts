/*
 * Answers the open calls for the list of schools, a single school and the option libraries, and
 * takes in changes to those libraries. A list is put together from the published content of each
 * approved school, with hidden pupils removed, and from what only the institution's row and its
 * reviews know. The finished answers are kept until the institutions or the reviews change, which
 * for institutions goes by the sum of `updatedAt`. So a write that families should see has to pass
 * through `markChanged`, as the rename of an option does for each content it touches.
 */
import { createHash } from 'node:crypto'
import { setImmediate } from 'node:timers/promises'
import type { FastifyRequest } from 'fastify'
import { signedUrlFor } from '@/base/media-ref'
import { writeInLines } from '@/base/steps'
import { SCHOOLS_AT_TOP, sortInstitutions } from '@/model/institution/home/home-order'
import { changeAppOptions, listSchools, readAppOptions, readSchool } from '@/model/institution/calls'
import {
  INSTITUTION_SCOPES,
  type InstitutionAnswer,
  type InstitutionCardsAnswer,
  type InstitutionListAnswer,
  type InstitutionScope,
} from '@/model/institution/institution-answers'
import type { InstitutionRecord } from '@/model/institution/institution'
import { CLASS_TYPE_OPTIONS } from '@/model/institution/options'
import { openToAnyone, requireUser } from '../core/access'
import { on } from '../core/calls'
import type { Documents, Stored } from '../core/documents'
import { flag, oneOf, optional, readInput, text, wholeNumber } from '../core/input'
import { notFound } from '../core/problem'
import type { Routes } from '../core/services'
import { sendJson, toJson } from '../core/web/compression'
import { isPublicKey } from '../media/media'
import { countStars, publicFigures, starsOfAll, type StarCount } from '../reviews/public-reviews'
import { Reviews } from '../reviews/records'
import { hasHiddenPupils, withoutHiddenPupils } from './hidden-pupils'
import { contentVersionOf, deriveFromContent, readContent } from './institution-contents'
import { changeOptions, withRenamedOption, type RenamedOption } from './option-libraries'
import { InstitutionOptions } from './option-library-records'
import { publicCardOf, publicRecordOf, publicRowOf } from './public-institutions'
import {
  InstitutionContents,
  Institutions,
  markChanged,
  markVersion,
  publicInstitutions,
  type Institution,
  type InstitutionContentVersion,
} from './records'

const rowOf = ({ content }: InstitutionContentVersion) => publicRowOf(content)
const cardOf = ({ content }: InstitutionContentVersion) => publicCardOf(content)

/** What the record itself doesn't know. */
function addedFields({ id, updatedAt, merchantUid, csConfig }: Stored<Institution>, stars: readonly StarCount[] = []) {
  // A managed school without a `csConfig` counts as enabled: only a stored `enabled: false` or a
  // missing manager turns it off.
  return {
    id,
    ...publicFigures(stars),
    institutionCsEnabled: merchantUid !== null && csConfig?.enabled !== false,
    updatedAt: new Date(updatedAt).toISOString(),
  }
}

/** Null when it can't be made: one school must not take the list away from all. */
function publishedAs(db: Documents, id: number, make: typeof rowOf): InstitutionRecord | null {
  try {
    // Schools with hidden pupils take a path of their own, where the pupils are removed before
    // `make` runs. The others go through `deriveFromContent`.
    const stored = hasHiddenPupils(db, id) && contentVersionOf(db, id, 'published')
    // What is derived of a content knows nothing of the families' wishes.
    if (stored) return make({ ...stored, content: withoutHiddenPupils(db, id, stored.content) })
    // An approved school without published content gives an empty record and stays in the list
    // with its added fields alone. Null is kept for failures.
    return deriveFromContent(db, id, ['published'], make) ?? {}
  } catch (error) {
    console.error(`[server] School ${id} is left out of the home list, since its record can't be read`, error)
    return null
  }
}

function listOf(db: Documents, make: typeof rowOf): InstitutionListAnswer {
  const stars = starsOfAll(db, 'institutionId')
  const list = db
    .collection(Institutions)
    .find({ status: 'approved' })
    .flatMap(institution => {
      // A school that failed is skipped here. The added fields are spread last, so they win over
      // fields of the same name in the content.
      const school = publishedAs(db, institution.id, make)
      return school ? { ...school, ...addedFields(institution, stars.get(institution.id)) } : []
    })
  return { list }
}

/** For phones with an earlier version of the app. */
const rowsAsJson = (db: Documents) => toJson(listOf(db, rowOf))

/** Everybody who opens the app asks for them, and they seldom change. */
function cardsAsJson(db: Documents) {
  const cards = listOf(db, cardOf).list
  // Each card is turned into text once, and the same texts serve for the revision and for the
  // body.
  const list = cards.map(card => JSON.stringify(card))
  // It depends on the text and order of all cards, star figures included, so a new review can
  // change it too. Clients send it back as `known`.
  const revision = createHash('sha1').update(list.join()).digest('base64url')
  const top = sortInstitutions(cards, 'smart').slice(0, SCHOOLS_AT_TOP)
  return { revision, top, json: Buffer.from(writeInLines({ revision }, list).join('')) }
}

function schoolAsJson(db: Documents, id: number, scope: InstitutionScope): Buffer {
  // A school that isn't approved and one without published content get the same 404. An offline
  // school can't be opened by its id, even though its content is still stored.
  const institution = db.collection(Institutions).first({ id, status: 'approved' })
  const content = institution && readContent(db, id, 'published')
  if (!content) throw notFound()
  const stars = countStars(db, { institutionId: id })
  return toJson({
    institution: { ...publicRecordOf(withoutHiddenPupils(db, id, content), scope), ...addedFields(institution, stars) },
  } satisfies InstitutionAnswer)
}

const routes: Routes = (app, { db, media }) => {
  const institutions = db.collection(Institutions)
  const contents = db.collection(InstitutionContents)

  let isClosing = false
  app.addHook('preClose', async () => void (isClosing = true))
  // Else the first family after a start would wait until the cards of all schools are made, and everybody else with it.
  app.addHook('onListen', async () => {
    // The pause before each school lets waiting requests run in between, as making a card holds up
    // the thread. `isClosing` is checked after the pause because the shutdown may have begun
    // during it. A school that can't be read is logged by `publishedAs` and doesn't stop the loop.
    for (const id of institutions.findIds({ status: 'approved' })) {
      await setImmediate()
      if (isClosing) return
      publishedAs(db, id, cardOf)
    }
  })

  on(app, listSchools, openToAnyone, async (request, reply) => {
    const { cards, known, top } = readInput(request.query, {
      cards: optional(flag()),
      known: optional(text()),
      top: optional(flag()),
    })
    // Without `cards` the other two parameters have no effect, and `top` goes before `known`: a
    // first visit gets its few schools even if it names a revision.
    if (!cards) return sendJson(reply, db.keepUntilChange([publicInstitutions, Reviews], rowsAsJson))
    const kept = db.keepUntilChange([publicInstitutions, Reviews], cardsAsJson)
    if (top) return answerTop(kept.top, request)
    const { revision, json } = kept
    // The client already holds these very cards, so the short answer spares it the whole list.
    if (known === revision) return { revision, isUnchanged: true }
    return sendJson(reply, json)
  })

  /** For a first visit: the start page asks for them, then for the first picture. */
  function answerTop(list: InstitutionRecord[], request: FastifyRequest): InstitutionCardsAnswer {
    const cover = list[0]?.coverRef
    // An empty list, a first school without a cover or a key that isn't public gives the list
    // alone, and no address is signed.
    if (!cover || !isPublicKey(cover.key)) return { list }
    const { url: signed } = media.sign(cover.key, request, 'list')
    const firstCover = { key: cover.key, signed, shown: signedUrlFor(cover, signed) }
    return { firstCover, list }
  }

  on(app, readSchool, openToAnyone, async ({ params, query }, reply) => {
    const { id } = readInput(params, { id: wholeNumber() })
    const { scope } = readInput(query, { scope: optional(oneOf(INSTITUTION_SCOPES)) })
    // A missing `scope` means the whole record.
    return sendJson(reply, db.keepUntilChange([publicInstitutions, Reviews], schoolAsJson, id, scope ?? 'full'))
  })

  // The class types are a constant of the code. They are added to the answer but aren't part of
  // what `changeOptions` can alter.
  const readOptions = () => ({ ...db.read(InstitutionOptions), classTypeOptions: CLASS_TYPE_OPTIONS })

  on(app, readAppOptions, openToAnyone, async () => readOptions())

  on(app, changeAppOptions, async request => {
    // Bad input, an unknown option or a name in use throws here, before anything is written.
    const { libraries, renamed } = changeOptions(db.read(InstitutionOptions), request.body)
    // The library and the contents change together or not at all. Otherwise schools could be left
    // with a key that the library no longer has.
    db.transaction(() => {
      db.write(InstitutionOptions, libraries)
      if (renamed) followRename(renamed, requireUser(request).id)
    })
    return readOptions()
  })

  function followRename(renamed: RenamedOption, uid: number): void {
    // Goes through every version and not just the published one, else a draft put online later
    // would bring the old key back.
    for (const { id, institutionId, version, content } of contents.find()) {
      const followed = withRenamedOption(content, renamed)
      // `withRenamedOption` returns the very same object when the old key isn't used, so untouched
      // versions get neither a write nor a new mark.
      if (followed === content) continue
      contents.update(id, each => (each.content = followed))
      // A school with two versions that use the key is marked twice, once for each version, and
      // `updatedAt` grows each time.
      institutions.update(institutionId, institution => {
        markVersion(institution, version, uid)
        markChanged(institution)
      })
    }
  }
}

export default routes
