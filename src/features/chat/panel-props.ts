import type { Desk } from '@/model/chat/desk'

export interface ChatPanelProps {
  /** Without it, a family's conversation is found by the desk. */
  conversationId?: number | string | null
  /** Whom the family writes to, by default the platform. An agent gets the quick replies of this desk. */
  desk?: Desk
  /** The side of agents and auditors. It needs `conversationId`. */
  asAgent?: boolean
  readOnly?: boolean
  /** The host shows the panel. Whether the page is in front, the panel knows by itself. */
  active?: boolean
  /** Under the tab bar it leaves room for that, and its host has the button for `openCalendar`. */
  place?: 'page' | 'tab'
  /** The host keeps it and slides it in: each time it stands at the newest message, and never shows a skeleton. */
  slidesIn?: boolean
  hideServiceHoursHint?: boolean
}
