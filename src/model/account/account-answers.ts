/** What the server answers about an account. The app's calls and the server's routes are both checked against these. */

export interface UserAnswer {
  user?: Record<string, unknown>
  /** Only when the change has replaced the session. */
  token?: string
}

export interface LoginDevice {
  deviceId: string
  deviceLabel: string
  /** The device that has asked for the list. */
  isCurrent: boolean
  lastUsedAt?: number | string | null
}

export interface DeviceListAnswer {
  list: LoginDevice[]
}

/** Between asking for the deletion of an account and the deletion. */
export const COOLING_DAYS = 15
/** Younger accounts are deleted at once. */
export const IMMEDIATE_WITHIN_DAYS = 7

export interface AccountDeletionStatus {
  coolingDays: number
  immediateWithinDays: number
  canDeleteImmediately: boolean
  requiresSms: boolean
  /** Why the account can't be deleted now. */
  blockers: { message: string }[]
  pendingDeletion: boolean
  /** "2026-04-01T08:00:00Z", or "". */
  deletionDueAt: string
}

export interface DeletionRequestAnswer {
  /** Either of the two says that the account is gone. */
  immediate?: boolean
  accountDeleted?: boolean
  deletionDueAt?: string
}

export interface PushSelfTestAnswer {
  sent?: number
  /** "NO_CLIENT", "NOT_CONFIGURED", or what else has gone wrong. */
  reason?: string
  errors?: string[]
  /** The person's phones, as a list or as their number. */
  clientList?: unknown[]
  clients?: number
  config?: { appIdMalformed?: boolean; hint?: string }
}
