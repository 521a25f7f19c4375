/** Administrators say who answers for the platform, when, and under which name and picture. */
import type { FastifyReply, FastifyRequest } from 'fastify'
import type { Sent } from '@/base/calls'
import { coerceMediaValueOrEmpty } from '@/base/media-ref'
import {
  PLATFORM_CS_LIMITS,
  type CsAgent,
  type CsAgentsAnswer,
  type CsScheduleAnswer,
} from '@/model/chat/settings-answers'
import {
  addAgent,
  addDutySlot,
  changeDutySlot,
  deleteDutySlot,
  listAgents,
  readAgentDefaults,
  readDutySchedule,
  removeAgent,
  renameAgent,
  saveAgentDefaults,
  uploadAgentAvatar,
  uploadDefaultAvatar,
} from '@/model/chat/settings-calls'
import { Users, type User } from '../account/records'
import { callerOf, requireUser } from '../core/access'
import { on } from '../core/calls'
import type { Stored } from '../core/documents'
import { flag, list, matching, readInput, text, wholeNumber } from '../core/input'
import { ApiProblem, notFound, type Texts } from '../core/problem'
import type { Routes } from '../core/services'
import { MEGABYTE } from '../core/storage-bounds'
import { cleanFile } from '../media/file-kinds'
import { inBothLanguages } from '../translation/translator'
import { isOnDuty } from './service-hours'
import { AgentDefaults, AgentProfiles, DutySlots, QuickReplyUses, type DutySlot } from './records'

/**
 * Bounds both avatar uploads, an agent's own and the default one, since each goes through
 * keepAvatar.
 */
const MAX_AVATAR_BYTES = 10 * MEGABYTE
/**
 * Takes 00:00 to 23:59 with two digits for the hour, so 7:00 and 24:00 are refused. An end at
 * midnight is written 00:00.
 */
const clockTime = matching(/^([01]\d|2[0-3]):[0-5]\d$/)

/** A default is never empty: without a translation, the one text serves both languages. */
function defaultInBothLanguages(sentZh: string, sentEn: string): Texts {
  // With 小塔 and an empty English side, a translator that finds nothing leaves en empty, and the
  // result is 小塔 twice. With Thank you alone and a translation at hand, the pair is 谢谢 and Thank
  // you.
  const [zh, en] = inBothLanguages(sentZh, sentEn)
  if (zh || en) return [zh || en, en || zh]
  // Reached only when both sides are still empty after translation, because one filled side is
  // enough to return above.
  throw new ApiProblem(400, 'INVALID_INPUT', ['请至少填写中文或英文', 'Enter at least the Chinese or the English text'])
}

const routes: Routes = (app, { db, media, deletion }) => {
  const users = db.collection(Users)
  const profiles = db.collection(AgentProfiles)
  const slots = db.collection(DutySlots)

  // Receives the upload, has cleanFile check it as an image, and only then hands it to the media
  // store under a new key. What cleanFile returns becomes the end of the file name, so it has to
  // finish before the key is made. Nothing refers to the picture until the caller writes the
  // returned value into a profile or the defaults.
  async function keepAvatar(request: FastifyRequest, reply: FastifyReply) {
    const { path } = await media.receive(request, reply, { maxBytes: MAX_AVATAR_BYTES })
    const key = media.newKey('avatars', `agent${await cleanFile(path, 'image', callerOf(request))}`)
    media.take(key, path, requireUser(request).id)
    return { key, updatedAt: Date.now() }
  }

  // --- agents ----------------------------------------------------------------------------------------------------------

  function viewOf({ id: uid, nickName, phone }: Stored<User>): CsAgent {
    // A user without a profile record gets empty strings. An empty own name or picture gives way
    // to the default below because of ||, so clearing a name brings the default back. The defaults
    // are read anew for each view, so a change to them shows in the next answer.
    const { displayNickName = '', displayAvatarUrl = '' } = profiles.get(uid) ?? {}
    const defaults = db.read(AgentDefaults)
    return {
      uid,
      nickName,
      phone: phone ?? '',
      displayNickName,
      displayAvatarUrl,
      effectiveDisplayNickName: displayNickName || defaults.defaultAgentNickName,
      effectiveDisplayAvatarUrl: displayAvatarUrl || defaults.defaultAgentAvatarUrl,
    }
  }

  // Answers 404 both for an unknown uid and for a user who isn't an agent. Renaming, avatar
  // uploads and duty slots all pass through here, so none of them writes anything for somebody
  // without the flag.
  function agentWith(uid: number): Stored<User> {
    const user = users.get(uid)
    if (!user?.isCsAgent) throw notFound()
    return user
  }

  // Works on a body as well as on path parameters: adding sends the uid in the body, the other
  // calls carry it in the path.
  const uidIn = (input: Sent<{ uid: number }>) => readInput(input, { uid: wholeNumber() }).uid
  const allAgents = (): CsAgentsAnswer => ({ agents: users.find({ isCsAgent: true }).map(viewOf) })

  on(app, listAgents, async () => allAgents())

  on(app, addAgent, async request => {
    // agentWith can't be used here, as it would refuse everyone who isn't an agent yet. Adding an
    // agent twice sets the same flag again and changes nothing else.
    if (!users.update(uidIn(request.body), user => (user.isCsAgent = true))) throw notFound()
    return allAgents()
  })

  /** The profile stays: old messages keep the name under which they were written. */
  on(app, removeAgent, async request => {
    const agentUid = uidIn(request.params)
    users.update(agentUid, user => (user.isCsAgent = false))
    // The schedule names the active agent from the slots alone, without looking at the flag. A
    // slot left behind could therefore still put a removed agent on duty.
    slots.delete({ agentUid })
    return allAgents()
  })

  on(app, renameAgent, async request => {
    const agent = agentWith(uidIn(request.params))
    // viewOf reads the profile again below, so the answer already has the new name although the
    // user record in agent is unchanged.
    profiles.merge(agent.id, readInput(request.body, { displayNickName: text({ max: PLATFORM_CS_LIMITS.nickName }) }))
    return { agent: viewOf(agent) }
  })

  on(app, uploadAgentAvatar, async (request, reply) => {
    // Checked before the upload is received, so no file is stored for somebody who isn't an agent.
    const agent = agentWith(uidIn(request.params))
    profiles.merge(agent.id, { displayAvatarUrl: await keepAvatar(request, reply) })
    return { agent: viewOf(agent) }
  })

  // Unlike removal as an agent, this takes the profile too. Profiles and reply counts are filed
  // under the uid itself, while slots carry it in agentUid, hence the different conditions.
  deletion.cleanUpBy(uid => {
    profiles.delete({ id: uid })
    slots.delete({ agentUid: uid })
    db.collection(QuickReplyUses).delete({ id: uid })
  })

  // --- duty slots ------------------------------------------------------------------------------------------------------

  function schedule(): CsScheduleAnswer {
    const all = slots.find()
    // Where slots overlap, the first one found wins. With nobody on duty the uid is null.
    return { slots: all, activeAgentUid: all.find(slot => isOnDuty(slot))?.agentUid ?? null }
  }

  // Reads a slot and brings its weekdays into one form: [6, 2, 6] becomes [2, 6]. The default sort
  // compares as text, which is right here because each day is a single digit. addDutySlot relies
  // on this form to recognise an equal slot.
  function readSlot({ body }: { body: Sent<DutySlot> }): DutySlot {
    const slot = readInput(body, {
      agentUid: wholeNumber(),
      weekdays: list(wholeNumber({ max: 6 }), { min: 1, max: 7 }),
      startTime: clockTime,
      endTime: clockTime,
    })
    // Called for its 404 alone; the user it returns isn't needed.
    agentWith(slot.agentUid)
    return { ...slot, weekdays: [...new Set(slot.weekdays)].sort() }
  }

  on(app, readDutySchedule, async () => schedule())

  on(app, addDutySlot, async request => {
    // The times, which include agentUid, narrow the search. The weekdays are split off because
    // they are an array and are compared as text instead: [6, 2] sent twice gives 2,6 both times,
    // so the second request gets the first slot back.
    const { weekdays, ...times } = readSlot(request)
    // Sent again because the answer was lost.
    const added = slots.find(times).find(slot => String(slot.weekdays) === String(weekdays))
    return { slot: added ?? slots.insert({ weekdays, ...times }) }
  })

  on(app, changeDutySlot, async request => {
    const { id } = readInput(request.params, { id: wholeNumber() })
    // readSlot runs before Object.assign touches the record, so a refused body leaves the slot as
    // it was.
    const slot = slots.update(id, each => Object.assign(each, readSlot(request)))
    if (!slot) throw notFound()
    return { slot }
  })

  on(app, deleteDutySlot, async request => {
    // The result isn't checked, so deleting a slot that is already gone answers with the current
    // schedule.
    slots.delete(readInput(request.params, { id: wholeNumber() }))
    return schedule()
  })

  // --- defaults --------------------------------------------------------------------------------------------------------

  on(app, readAgentDefaults, async () => ({ settings: db.read(AgentDefaults) }))

  on(app, saveAgentDefaults, async request => {
    const nickName = text({ max: PLATFORM_CS_LIMITS.nickName })
    const welcome = text({ max: PLATFORM_CS_LIMITS.welcome })
    const settings = readInput(request.body, {
      defaultAgentNickName: nickName,
      defaultAgentNickNameEn: nickName,
      defaultAgentAvatarUrl: coerceMediaValueOrEmpty,
      welcomeMessage: welcome,
      welcomeMessageEn: welcome,
      adminCanReply: flag(),
    })
    // Both pairs are settled before the write. If the name or the welcome message is empty in both
    // languages, the request fails and the stored defaults stay whole.
    const [defaultAgentNickName, defaultAgentNickNameEn] = defaultInBothLanguages(
      settings.defaultAgentNickName,
      settings.defaultAgentNickNameEn,
    )
    const [welcomeMessage, welcomeMessageEn] = defaultInBothLanguages(
      settings.welcomeMessage,
      settings.welcomeMessageEn,
    )
    // The order matters: the filled texts must come after the spread, or the empty sides from the
    // request would replace them. The avatar and adminCanReply pass through as they were read.
    db.write(AgentDefaults, {
      ...settings,
      defaultAgentNickName,
      defaultAgentNickNameEn,
      welcomeMessage,
      welcomeMessageEn,
    })
    return { settings: db.read(AgentDefaults) }
  })

  on(app, uploadDefaultAvatar, async (request, reply) => {
    const defaultAgentAvatarUrl = await keepAvatar(request, reply)
    // The defaults are read after the upload has arrived. Read before it, they could be outdated
    // by then, and the write would undo a save made in the meantime.
    const settings = { ...db.read(AgentDefaults), defaultAgentAvatarUrl }
    db.write(AgentDefaults, settings)
    return { settings }
  })
}

export default routes
