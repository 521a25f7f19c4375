/** The other side of a conversation: the platform, a school, a sport hub or a promoter, and who answers for it. */
import type { MediaValue } from '@/base/media-ref'
import { normalizeAffiliateCsConfig, normalizeCsConfig, type CsConfig } from '@/model/chat/cs-config'
import type { Desk } from '@/model/chat/desk'
import { resolveInstitutionCover } from '@/model/gallery/cover'
import { readInstitution } from '@/model/institution/read-institution'
import { Users, type User } from '../account/records'
import type { Documents, Stored } from '../core/documents'
import type { Texts } from '../core/problem'
import { HubItems } from '../hub/records'
import { institutionNames, readContent } from '../institutions/institution-contents'
import { Institutions } from '../institutions/records'
import { AffiliateAgents, AffiliateAttributions } from '../promotion/records'
import { shiftsOf, type Shift } from '../chat-settings/service-hours'
import { AffiliateCsConfigs, AgentDefaults, DutySlots, HubCsConfigs } from '../chat-settings/records'

interface DeskState {
  /** False when families can't write to it now. What was written can still be read. */
  readonly isOpen: boolean
  /** As which it answers. */
  readonly name: Texts
  /** The school or service that it is about; the name of any other desk. */
  readonly subject: Texts
  readonly avatar: MediaValue
  /** Empty texts are not sent. */
  readonly welcome: Texts
  readonly shifts: readonly Shift[]
}

/** Works the platform's inbox in the app, where it takes the place of their own threads. A merchant never does. */
export const isPlatformAgent = ({ isCsAgent, role }: User): boolean => isCsAgent && role !== 'merchant'

/** The one rule of who answers where. Hubs have no inbox: their agents set up the desk, the platform's answer there. */
export function isAgentOf(db: Documents, user: Stored<User>, { kind, subjectId }: Desk): boolean {
  switch (kind) {
    case 'platform':
    case 'hub':
      return isPlatformAgent(user)
    case 'institution':
      return db.collection(Institutions).get(subjectId)?.merchantUid === user.id
    case 'affiliate':
      return db.collection(AffiliateAgents).count({ id: subjectId, userUid: user.id, status: 'active' }) > 0
  }
}

export function agentsOf(db: Documents, address: Desk): Stored<User>[] {
  const users = db.collection(Users)
  const owner =
    address.kind === 'institution'
      ? db.collection(Institutions).get(address.subjectId)?.merchantUid
      : address.kind === 'affiliate' && db.collection(AffiliateAgents).get(address.subjectId)?.userUid
  const candidates = users.find(owner ? { id: owner } : { isCsAgent: true })
  return candidates.filter(user => isAgentOf(db, user, address))
}

/** The desk of the promoter who looks after this family now. */
export function advisorDeskOf(db: Documents, userUid: number): Desk | undefined {
  const bond = db.collection(AffiliateAttributions).first({ id: userUid, status: 'active' })
  const promoter = bond && db.collection(AffiliateAgents).first({ agentCode: bond.agentCode, status: 'active' })
  return promoter && { kind: 'affiliate', subjectId: promoter.id }
}

export function describeDesk(db: Documents, { kind, subjectId }: Desk): DeskState {
  switch (kind) {
    case 'platform':
      return platformDesk(db)
    case 'institution':
      return institutionDesk(db, subjectId)
    case 'hub':
      return hubDesk(db, subjectId)
    case 'affiliate':
      return affiliateDesk(db, subjectId)
  }
}

function platformDesk(db: Documents): DeskState {
  const defaults = db.read(AgentDefaults)
  const name: Texts = [defaults.defaultAgentNickName, defaults.defaultAgentNickNameEn || defaults.defaultAgentNickName]
  return {
    isOpen: true,
    name,
    subject: name,
    avatar: defaults.defaultAgentAvatarUrl,
    welcome: [defaults.welcomeMessage, defaults.welcomeMessageEn],
    shifts: db.collection(DutySlots).find(),
  }
}

function institutionDesk(db: Documents, id: number): DeskState {
  const institution = db.collection(Institutions).get(id)
  const { coverRef, rawImg } = resolveInstitutionCover(readInstitution(readContent(db, id, 'published')))
  const isStaffed = Boolean(institution?.merchantUid) && institution?.status === 'approved'
  return configuredDesk(
    normalizeCsConfig(institution?.csConfig),
    isStaffed,
    institutionNames(db, id),
    coverRef ?? rawImg,
  )
}

function hubDesk(db: Documents, id: number): DeskState {
  const item = db.collection(HubItems).get(id)
  const config = normalizeCsConfig(db.collection(HubCsConfigs).get(id)?.csConfig)
  const title = item?.title ?? ''
  return configuredDesk(config, item?.status === 'online', [title, item?.title_en || title], item?.cover_image ?? '')
}

function configuredDesk(config: CsConfig, isStaffed: boolean, subject: Texts, cover: MediaValue): DeskState {
  const { enabled, displayNickName, displayAvatarUrl, welcomeMessage, welcomeMessageEn, days } = config
  return {
    isOpen: isStaffed && enabled,
    name: displayNickName ? [displayNickName, displayNickName] : subject,
    subject,
    avatar: displayAvatarUrl ?? cover,
    welcome: [welcomeMessage ?? '', welcomeMessageEn ?? ''],
    shifts: shiftsOf(days),
  }
}

export function affiliateConfigOf(db: Documents, agentId: number) {
  return normalizeAffiliateCsConfig(db.collection(AffiliateCsConfigs).get(agentId)?.csConfig)
}

function affiliateDesk(db: Documents, id: number): DeskState {
  const agent = db.collection(AffiliateAgents).get(id)
  const user = agent && db.collection(Users).get(agent.userUid)
  const { welcomeMessage, welcomeMessageEn } = affiliateConfigOf(db, id)
  const name: Texts = [user?.nickName ?? '', user?.nickName ?? '']
  return {
    isOpen: agent?.status === 'active' && user !== undefined,
    name,
    subject: name,
    avatar: user?.avatarUrl ?? '',
    welcome: [welcomeMessage, welcomeMessageEn],
    shifts: [],
  }
}
