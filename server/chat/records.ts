import type { MediaRef } from '@/base/media-ref'
import { defineCollection, defineSetting } from '../core/documents'

/** What a family and the platform's agents write to each other. */
export interface Conversation {
  userUid: number
  createdAt: number
}

export const Conversations = defineCollection<Conversation>('conversations', ['userUid'])

export interface Message {
  conversationId: number
  senderUid: number
  senderRole: 'user' | 'agent'
  type: 'image' | 'audio' | 'video'
  /** The seconds of a voice. */
  content: string
  mediaKey: string
  /** Of `fingerprintOf`, by which the server knows a video again. */
  contentHash: string
  replyToId: number | null
  createdAt: number
}

export const Messages = defineCollection<Message>('messages', ['conversationId', 'mediaKey', 'contentHash'])

/** How an agent looks to families, under the uid. */
export const AgentProfiles = defineCollection<{ displayAvatarUrl: MediaRef }>('agent-profiles')

/** How agents look who have no picture of their own. */
export const AgentDefaults = defineSetting<{ defaultAgentAvatarUrl: MediaRef | '' }>('agent-defaults', {
  defaultAgentAvatarUrl: '',
})
