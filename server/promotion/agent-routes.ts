/** Becoming a promoter, and what a promoter hands out. */
import { randomInt } from 'node:crypto'
import type { FastifyRequest } from 'fastify'
import QRCode from 'qrcode'
import type { Sent } from '@/base/calls'
import {
  applyAsAgent,
  approveAgent,
  disableAgent,
  drawInviteQr,
  enableAgent,
  listAgents,
  listSubAgents,
  readInviteLink,
  readOwnAgent,
  rejectAgent,
} from '@/model/promotion/calls'
import { isPhoneProven } from '../account/account-states'
import { Users } from '../account/records'
import { requireUser } from '../core/access'
import { on } from '../core/calls'
import type { Stored } from '../core/documents'
import { oneOf, optional, readInput, text } from '../core/input'
import { ApiProblem, notFound } from '../core/problem'
import type { Routes } from '../core/services'
import { AGENT_HAS_LEFT, findActiveMaster, releaseObservedCommissions, voidCommission } from './commissions'
import {
  AffiliateAgents,
  AffiliateAttributions,
  AffiliateSettings,
  Commissions,
  Withdrawals,
  type AffiliateAgent,
} from './records'
import { readId, readListQuery, readReason, requireActiveAgent, statusHasChanged } from './requests'
import { balanceOf } from './withdrawals'

/** Without those that are easily mistaken, and without "P", which begins a provisional code. */
const CODE_CHARACTERS = 'ABCDEFGHJKLMNQRSTUVWXYZ23456789'
const CODE_LENGTH = 6
const agentTier = oneOf(['master', 'sub'])

const routes: Routes = (app, { db, deletion }) => {
  const agents = db.collection(AffiliateAgents)

  deletion.blockBy(({ id: userUid }) => {
    releaseObservedCommissions(db)
    const agent = agents.first({ userUid, status: 'active' })
    const isObserved = agent && db.collection(Commissions).count({ agentId: agent.id, status: 'pending' })
    const isOwedMoney =
      isObserved ||
      (agent && balanceOf(db, agent.id).amount > 0) ||
      db.collection(Withdrawals).count({ userUid, status: 'pending' })
    return isOwedMoney
      ? ['还有佣金未提现或未打款，请先结清', 'Some commissions are still to be withdrawn or paid out']
      : null
  })

  // The books keep their entries, without a name. The promoter's customers are free for another code.
  deletion.cleanUpBy(userUid => {
    const agent = agents.first({ userUid })
    if (!agent) return
    const unpaid = db.collection(Commissions).find({ agentId: agent.id, status: ['pending', 'withdrawable'] })
    for (const { id } of unpaid) voidCommission(db, id, AGENT_HAS_LEFT)
    const attributions = db.collection(AffiliateAttributions)
    for (const { id } of attributions.find({ agentCode: agent.agentCode })) {
      attributions.update(id, attribution => (attribution.status = 'released'))
    }
    agents.delete({ id: agent.id })
  })

  function viewOf(agent: Stored<AffiliateAgent>) {
    const { nickName = '', phone = '' } = db.collection(Users).get(agent.userUid) ?? {}
    return { ...agent, nickName, phone }
  }

  /** The code of a sub-agent's master; "" for a master, and for a sub-agent whom the platform signs itself. */
  function checkedParentCode(tier: AffiliateAgent['tier'], code: string): string {
    if (tier === 'master' || (!code && db.read(AffiliateSettings).allowPlatformDirectSub)) return ''
    if (!findActiveMaster(db, code)) throw noSuchMaster
    return code
  }

  on(app, readOwnAgent, async request => {
    const agent = agents.first({ userUid: requireUser(request).id })
    return { agent: agent ? viewOf(agent) : null }
  })

  on(app, applyAsAgent, async request => {
    const user = requireUser(request)
    const { tier, parentAgentCode, applyNote } = readInput(request.body, {
      tier: agentTier,
      parentAgentCode: optional(text({ max: 16 })),
      applyNote: optional(text({ max: 400 })),
    })
    if (!isPhoneProven(user)) throw phoneNotProven
    const earlier = agents.first({ userUid: user.id })
    if (earlier && earlier.status !== 'rejected') throw appliedBefore
    const application: AffiliateAgent = {
      userUid: user.id,
      tier,
      status: 'pending',
      agentCode: '',
      parentAgentCode: checkedParentCode(tier, parentAgentCode?.toUpperCase() ?? ''),
      applyNote: applyNote ?? '',
      rejectReason: '',
      createdAt: Date.now(),
    }
    // Under a new id, so that an administrator can't approve it by a card that shows the earlier one.
    agents.delete({ userUid: user.id })
    return { agent: viewOf(agents.insert(application)) }
  })

  on(app, listSubAgents, async request => {
    const subs = agents.find({ parentAgentCode: requireActiveAgent(db, request).agentCode }, { order: '-id' })
    const list = subs.map(viewOf).map(({ id, userUid, nickName, phone, tier, status, agentCode }) => {
      const phoneMasked = phone && `${phone.slice(0, 3)}****${phone.slice(-4)}`
      return { id, userUid, nickName, phoneMasked, tier, status, agentCode }
    })
    return { list }
  })

  const inviteUrlOf = (request: FastifyRequest) =>
    `${request.protocol}://${request.host}/app/ref/${requireActiveAgent(db, request).agentCode}`

  on(app, readInviteLink, async request => ({ inviteUrl: inviteUrlOf(request) }))

  on(app, drawInviteQr, async (request, reply) => {
    const picture = await QRCode.toBuffer(inviteUrlOf(request), { scale: 10, margin: 2 })
    return reply.type('image/png').header('cache-control', 'no-store').send(picture)
  })

  // --- administrators --------------------------------------------------------------------------------------------------

  on(app, listAgents, async request => {
    const { status, paging } = readListQuery(request, ['pending', 'active', 'disabled', 'rejected'])
    return { list: agents.find({ status }, paging).map(viewOf) }
  })

  function unusedCode(): string {
    const agentCode = Array.from(
      { length: CODE_LENGTH },
      () => CODE_CHARACTERS[randomInt(CODE_CHARACTERS.length)],
    ).join('')
    return agents.count({ agentCode }) ? unusedCode() : agentCode
  }

  function change(
    request: { params: Sent<{ id: number }> },
    from: AffiliateAgent['status'],
    changesOf: (agent: AffiliateAgent) => Partial<AffiliateAgent>,
  ) {
    const agent = agents.get(readId(request))
    if (!agent) throw notFound()
    if (agent.status !== from) throw statusHasChanged
    const changes = changesOf(agent)
    return { agent: viewOf(agents.update(agent.id, each => Object.assign(each, changes))!) }
  }

  function activated(agent: AffiliateAgent, body: Sent<{ tier?: AffiliateAgent['tier'] }>): Partial<AffiliateAgent> {
    const tier = readInput(body, { tier: optional(agentTier) }).tier ?? agent.tier
    // Neither a master who was switched off meanwhile nor a later rule for new sub-agents keeps anybody from working.
    const keepsPlace = tier === 'sub' && (agent.parentAgentCode || (agent.agentCode && agent.tier === 'sub'))
    const parentAgentCode = keepsPlace ? agent.parentAgentCode : checkedParentCode(tier, '')
    return { status: 'active', tier, parentAgentCode, agentCode: agent.agentCode || unusedCode() }
  }

  on(app, approveAgent, async request => change(request, 'pending', agent => activated(agent, request.body)))
  on(app, enableAgent, async request => change(request, 'disabled', agent => activated(agent, request.body)))
  on(app, disableAgent, async request => change(request, 'active', () => ({ status: 'disabled' })))
  on(app, rejectAgent, async request =>
    change(request, 'pending', () => ({ status: 'rejected', rejectReason: readReason(request) })),
  )
}

const phoneNotProven = new ApiProblem(403, 'PHONE_NOT_VERIFIED', [
  '请先完成手机号验证',
  'Please verify your phone number first',
])
const appliedBefore = new ApiProblem(409, 'ALREADY_APPLIED', ['已提交过申请', 'You have applied already'])
const noSuchMaster = new ApiProblem(400, 'MASTER_NOT_FOUND', ['大代理邀请码无效', 'No master agent has this code'])

export default routes
