/** How the desks are set up. The settings of a school are `csConfig` of its own record. */
import type { MediaValue } from '@/base/media-ref'
import type { CsPlatformDefaults } from '@/model/chat/chat-answers'
import type { AffiliateCsConfig, CsConfig, QuickReplyUsage } from '@/model/chat/cs-config'
import { BUILT_IN_CS_DEFAULTS, type CsScheduleSlot, type SmartReplyTexts } from '@/model/chat/settings-answers'
import { defineCollection, defineSetting } from '../core/documents'

/** How a platform agent looks to families, under the uid. What is missing comes from the defaults. */
export const AgentProfiles = defineCollection<{ displayNickName?: string; displayAvatarUrl?: MediaValue }>(
  'agent-profiles',
)

export const AgentDefaults = defineSetting<CsPlatformDefaults>('agent-defaults', BUILT_IN_CS_DEFAULTS)

export type DutySlot = Omit<CsScheduleSlot, 'id'>

export const DutySlots = defineCollection<DutySlot>('duty-slots', ['agentUid'])

/** The platform's quick replies, which all its agents share. */
export const QuickReplyCategories = defineCollection<{ title: string; sortOrder: number }>('quick-reply-categories')

export const QuickReplies = defineCollection<{
  categoryId: number
  content: string
  contentEn: string
  sortOrder: number
}>('quick-replies', ['categoryId'])

/** How often a platform agent has sent each of them, under the uid. */
export const QuickReplyUses = defineCollection<{ usage: Record<string, QuickReplyUsage> }>('quick-reply-uses')

/** Questions that a family can tap, and what is answered at once. */
export const SmartReplies = defineCollection<SmartReplyTexts>('smart-replies')

/** Under the id of the hub item. */
export const HubCsConfigs = defineCollection<{ csConfig: CsConfig }>('hub-cs-configs')

/** Under the id of the promoter's record. */
export const AffiliateCsConfigs = defineCollection<{ csConfig: AffiliateCsConfig }>('affiliate-cs-configs')
