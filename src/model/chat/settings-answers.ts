/** What the pages that set up a desk and the server tell each other. */
import type { MediaValue } from '@/base/media-ref'
import type { CsPlatformDefaults } from './chat-answers'
import type { AffiliateCsConfig, CsConfig } from './cs-config'

export interface CsSettingsAnswer {
  /** Missing until it has been saved once. */
  csConfig?: CsConfig
  /** The cover and the names of the school or the hub. */
  defaultDisplay?: { avatarUrl: MediaValue; nickNameZh: string; nickNameEn: string }
  /** Where a server gives them, they go before those names. */
  defaultNickNameZh?: string
  defaultNickNameEn?: string
  hubTitle?: string
}

export interface AffiliateCsSettingsAnswer {
  csConfig: AffiliateCsConfig
}

// --- the platform's own desk -------------------------------------------------------------------------------------------

/** The most characters of each text. */
export const PLATFORM_CS_LIMITS = { nickName: 32, welcome: 200, category: 32, question: 32, reply: 500 }

export const BUILT_IN_CS_DEFAULTS: Readonly<CsPlatformDefaults> = {
  defaultAgentNickName: 'Tarnwell',
  defaultAgentNickNameEn: 'Zevirazi Zuza',
  defaultAgentAvatarUrl: '',
  welcomeMessage: '您好，请问有什么可以帮到您？',
  welcomeMessageEn: 'Hello! How can we help you?',
  adminCanReply: false,
}

export interface CsAgent {
  uid: number
  nickName: string
  phone: string
  displayNickName: string
  displayAvatarUrl: MediaValue
  /** What families see: the agent's own, else the platform's default. */
  effectiveDisplayNickName: string
  effectiveDisplayAvatarUrl: MediaValue
}

export interface CsScheduleSlot {
  id: number
  agentUid: number
  /** 0 is Sunday. */
  weekdays: number[]
  /** "09:00", in the time of Malaysia and China. An end that is not after the start lies on the next day. */
  startTime: string
  endTime: string
}

export interface PlatformQuickReply {
  id: number
  categoryId: number
  content: string
  contentEn: string
}

export interface PlatformQuickReplyCategory {
  id: number
  title: string
  replies: PlatformQuickReply[]
}

export interface SmartReplyTexts {
  question: string
  questionEn: string
  answer: string
  answerEn: string
}

export interface CsSmartReply extends SmartReplyTexts {
  id: number
}

export interface CsAgentsAnswer {
  agents: CsAgent[]
}

export interface CsAgentAnswer {
  agent?: CsAgent
}

export interface CsScheduleAnswer {
  slots: CsScheduleSlot[]
  activeAgentUid: number | null
}

export interface CsSlotAnswer {
  slot?: CsScheduleSlot
}

export interface CsDefaultsAnswer {
  /** Missing until they have been saved once. */
  settings?: CsPlatformDefaults
}

export interface PlatformQuickRepliesAnswer {
  categories: PlatformQuickReplyCategory[]
}

export interface CsSmartRepliesAnswer {
  list: CsSmartReply[]
}

export interface CsSmartReplyAnswer {
  item?: CsSmartReply
}

/** A smart reply needs both its question and its answer in one of the languages. */
export function isCompleteSmartReply({ question, questionEn, answer, answerEn }: SmartReplyTexts): boolean {
  return Boolean((question.trim() && answer.trim()) || (questionEn.trim() && answerEn.trim()))
}
