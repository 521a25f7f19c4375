/** Whom a family writes to: the platform, a school, a service, or the promoter who looks after them. */
import type { ConversationKind } from './chat-answers'
import type { CsUserThread } from './inbox-answers'

export interface Desk {
  kind: ConversationKind
  /** The id of the institution, the hub item or the promoter's record; 0 for the platform. */
  subjectId: number
}

export const PLATFORM_DESK: Desk = { kind: 'platform', subjectId: 0 }
/** For phones: a family has one promoter at a time and a promoter one desk, so nobody has to know its id. */
export const PROMOTER_DESK: Desk = { kind: 'affiliate', subjectId: 0 }

export const sameDesk = (a: Desk, b: Desk): boolean => a.kind === b.kind && a.subjectId === b.subjectId

/** By its ids: not every server names the kind as this app does. */
export function deskOfThread({ institutionId, hubItemId, affiliateAgentId }: CsUserThread): Desk {
  if (hubItemId) return { kind: 'hub', subjectId: hubItemId }
  if (affiliateAgentId) return { kind: 'affiliate', subjectId: affiliateAgentId }
  return institutionId ? { kind: 'institution', subjectId: institutionId } : PLATFORM_DESK
}

/** Under which a phone stores what belongs to a family's chat with a desk: "inst_5". */
export function deskKey({ kind, subjectId }: Desk): string {
  switch (kind) {
    case 'platform':
      return 'platform'
    case 'institution':
      return `inst_${subjectId}`
    case 'hub':
      return `hub_${subjectId}`
    case 'affiliate':
      return 'promoter'
  }
}
