type Id = number | string | null

export interface ChatPanelProps {
  /** Without it, a family's conversation is found by the next three; with none of them it is that with the platform. */
  conversationId?: Id
  institutionId?: Id
  /** Wins over the institution. */
  hubItemId?: Id
  /** The chat is with the promoter who looks after this family. */
  withPromoter?: boolean
  /** The side of agents and auditors. It needs `conversationId`. */
  asAgent?: boolean
  /** Whose quick replies an agent gets: this school's, the promoter's own, else the platform's. */
  agentInstitutionId?: Id
  agentAffiliateMode?: boolean
  /** The host shows the panel. Whether the page is in front, the panel knows by itself. */
  active?: boolean
  /** False when it reaches the bottom of the screen. */
  embedded?: boolean
  readOnly?: boolean
  /** It reaches under the tab bar, and leaves room for it. */
  tabBarInset?: boolean
  hideServiceHoursHint?: boolean
  /** No skeleton while the first messages load. */
  shellFirst?: boolean
  /** The host has a button of its own for `openCalendar`. */
  externalHistoryTrigger?: boolean
  /** Each time `active` turns true it stands at the newest message. */
  snapOnOpen?: boolean
}
