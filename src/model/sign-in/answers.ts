/** What the server answers to whoever signs in. */

export interface TokenAnswer {
  token?: string
  refreshToken?: string
  refreshExpiresAt?: number | string
}

export interface SignInAnswer extends TokenAnswer {
  user?: unknown
  pendingDeletion?: boolean
  mustChangePassword?: boolean
  /** Nobody had proven the number before, so the password that was chosen at its registration is void. */
  passwordRemoved?: boolean
}

export interface AccountLookup {
  exists?: boolean
  hasPassword?: boolean
  mustChangePassword?: boolean
}
