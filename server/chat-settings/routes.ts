/** Schools, sport hubs and promoters set up their own desks. */
import type { FastifyRequest } from 'fastify'
import type { Sent } from '@/base/calls'
import { parseMediaRef } from '@/base/media-ref'
import {
  normalizeAffiliateCsConfig,
  normalizeCsConfig,
  type CsConfig,
  type QuickReplyBundle,
} from '@/model/chat/cs-config'
import type { CsSettingsAnswer } from '@/model/chat/settings-answers'
import {
  hubDeskSettings,
  readPromoterSettings,
  savePromoterSettings,
  schoolDeskSettings,
} from '@/model/chat/settings-calls'
import { resolveInstitutionCover } from '@/model/gallery/cover'
import { readInstitution } from '@/model/institution/read-institution'
import { requireUser } from '../core/access'
import { on } from '../core/calls'
import { readInput, record, wholeNumber } from '../core/input'
import { ApiProblem, forbidden, notFound, textFor } from '../core/problem'
import type { Routes } from '../core/services'
import { HubItems } from '../hub/records'
import { institutionNames, readContent } from '../institutions/institution-contents'
import { Institutions, markChanged } from '../institutions/records'
import { AffiliateAgents } from '../promotion/records'
import { affiliateConfigOf } from '../chat/desks'
import { AffiliateCsConfigs, HubCsConfigs } from './records'

const MAX_CONFIG_BYTES = 200_000

type DeskRequest = FastifyRequest & { params: Sent<{ id: number }> }

/**
 * Checks no more than that an object within the size limit was sent. Its fields are still as the
 * client wrote them, and the callers normalise them.
 */
const sentConfig = ({ body }: { body: Sent<{ csConfig: object }> }) =>
  readInput(body, { csConfig: record({ maxBytes: MAX_CONFIG_BYTES }) }).csConfig

/** Replies may have been sent while the page was open, so the counts stay the server's. */
function withStoredUses(sent: QuickReplyBundle, { usage }: QuickReplyBundle): QuickReplyBundle {
  // Gathers the ids of every reply that remains, in a category or among the custom ones.
  const ids = new Set([...sent.categories.flatMap(({ replies }) => replies), ...sent.customReplies].map(({ id }) => id))
  // The counts sent along are thrown away. With stored uses for a and b, and a and c sent, just
  // the entry for a is left: b was deleted, and c starts without one.
  return { ...sent, usage: Object.fromEntries(Object.entries(usage).filter(([id]) => ids.has(id))) }
}

function readCsConfig(
  request: { body: Sent<{ csConfig: CsConfig }> },
  stored: unknown,
  agentUid: number | null,
): CsConfig {
  const sent = normalizeCsConfig(sentConfig(request))
  // No avatar is fine; one that is given must be a reference that parseMediaRef can read.
  if (sent.displayAvatarUrl && !parseMediaRef(sent.displayAvatarUrl)) {
    throw new ApiProblem(400, 'INVALID_INPUT', ['请重新上传头像', 'Please upload the avatar again'])
  }
  // The fields after the spread override what was sent. The agent in particular comes from the
  // caller of this function, so a save can't hand the desk to somebody else.
  return {
    ...sent,
    agentUid,
    // The signature of a fresh upload expires; each reader asks for its own.
    displayAvatarUrl: sent.displayAvatarUrl?.replace(/\?.*/s, '') ?? null,
    quickReplies: withStoredUses(sent.quickReplies, normalizeCsConfig(stored).quickReplies),
  }
}

const routes: Routes = (app, { db }) => {
  const institutions = db.collection(Institutions)
  const hubConfigs = db.collection(HubCsConfigs)
  const idOf = ({ params }: DeskRequest) => readInput(params, { id: wholeNumber() }).id

  // --- schools ---------------------------------------------------------------------------------------------------------

  function schoolOf(request: DeskRequest) {
    // A request without a user fails first, an unknown school then gets 404, and a school of
    // another merchant 403. Administrators pass for every school.
    const user = requireUser(request)
    const school = institutions.get(idOf(request))
    if (!school) throw notFound()
    if (school.merchantUid !== user.id && user.role !== 'admin') throw forbidden()
    return school
  }

  function schoolSettings(request: DeskRequest): CsSettingsAnswer {
    const { id, csConfig, merchantUid } = schoolOf(request)
    // The default picture and names come from the published content: the cover's reference where
    // there is one, otherwise its raw image.
    const { coverRef, rawImg } = resolveInstitutionCover(readInstitution(readContent(db, id, 'published')))
    const [nickNameZh, nickNameEn] = institutionNames(db, id)
    return {
      csConfig: csConfig ? normalizeCsConfig(csConfig, merchantUid) : undefined,
      defaultDisplay: { avatarUrl: coverRef ?? rawImg, nickNameZh, nickNameEn },
    }
  }

  on(app, schoolDeskSettings.read, async request => schoolSettings(request))

  on(app, schoolDeskSettings.save, async request => {
    // schoolOf runs before the update, so nobody without a right to the school gets as far as
    // changing it.
    institutions.update(schoolOf(request).id, school => {
      // The stored config is taken from the record being updated, and its counts are carried over.
      // If the request is refused, readCsConfig throws before the assignment and the old settings
      // stay.
      school.csConfig = { ...readCsConfig(request, school.csConfig, school.merchantUid) }
      markChanged(school)
    })
    return schoolSettings(request)
  })

  // --- sport hubs ------------------------------------------------------------------------------------------------------

  function hubOf(request: DeskRequest) {
    const { id: uid, isSportCsAgent, role } = requireUser(request)
    // Staff may enter every sport hub. A sport agent passes just where the stored config names
    // them, so a hub that has no config yet is closed to them.
    const isStaff = role === 'sport_supervisor' || role === 'admin'
    if (!isStaff && !isSportCsAgent) throw forbidden()
    const item = db.collection(HubItems).get(idOf(request))
    // Items of other modules are answered like missing ones.
    if (item?.module !== 'sport') throw notFound()
    if (!isStaff && hubConfigs.get(item.id)?.csConfig.agentUid !== uid) throw forbidden()
    return item
  }

  function hubSettings(request: DeskRequest): CsSettingsAnswer {
    const { id, title, title_en, cover_image } = hubOf(request)
    // Without an English title the nickname is left empty, while the heading falls back to the
    // Chinese title.
    return {
      csConfig: hubConfigs.get(id)?.csConfig,
      defaultDisplay: { avatarUrl: cover_image ?? '', nickNameZh: title, nickNameEn: title_en ?? '' },
      hubTitle: textFor(request, [title, title_en || title]),
    }
  }

  on(app, hubDeskSettings.read, async request => hubSettings(request))

  on(app, hubDeskSettings.save, async request => {
    const { id } = hubOf(request)
    const stored = hubConfigs.get(id)?.csConfig
    // The agent on record stays, whoever saves. If there is none, the person saving becomes the
    // agent; on a first save that is a staff member, because hubOf lets no sport agent in without
    // a config.
    hubConfigs.merge(id, { csConfig: readCsConfig(request, stored, stored?.agentUid ?? requireUser(request).id) })
    return hubSettings(request)
  })

  // --- promoters -------------------------------------------------------------------------------------------------------

  function promoterIdOf(request: FastifyRequest): number {
    // No id is taken from the request, so a promoter can read and save just their own desk, and
    // only while active.
    const promoter = db.collection(AffiliateAgents).first({ userUid: requireUser(request).id, status: 'active' })
    if (!promoter) throw forbidden()
    return promoter.id
  }

  on(app, readPromoterSettings, async request => ({ csConfig: affiliateConfigOf(db, promoterIdOf(request)) }))

  on(app, savePromoterSettings, async request => {
    const id = promoterIdOf(request)
    const sent = sentConfig(request)
    // The reader is called directly and its result used as a yes or no. That works because the
    // lowest valid value is 1: a permitted 0 would count as false. It looks at the value as sent,
    // before normalising.
    if (!wholeNumber({ min: 1, max: 90 })(sent.idleCloseDays)) {
      throw new ApiProblem(400, 'INVALID_INPUT', [
        '闲置天数须为 1–90 的整数',
        'The idle days must be a whole number from 1 to 90',
      ])
    }
    const csConfig = normalizeAffiliateCsConfig(sent)
    // Has to come before the write below, as the counts are taken from the config that is still
    // stored.
    csConfig.quickReplies = withStoredUses(csConfig.quickReplies, affiliateConfigOf(db, id).quickReplies)
    db.collection(AffiliateCsConfigs).merge(id, { csConfig })
    return { csConfig }
  })
}

export default routes
