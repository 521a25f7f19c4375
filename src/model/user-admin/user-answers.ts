/** What the server tells administrators about accounts. */

export interface UserRow {
  uid: number
  nickName: string
  /** Plain digits for mainland China, else "+60123456789". Empty without one. */
  phone: string
  role: string
  roleLabel?: string
  /** Answers in the platform's customer service. */
  isCsAgent?: boolean
}

export interface UserListAnswer {
  users: UserRow[]
  /** How many there are on all pages. */
  total: number
  /** Of all accounts, whatever was searched for. */
  roleCounts: Readonly<Record<string, number>>
  todayNew: number
  weekNew: number
}

export interface UserRowAnswer {
  user?: UserRow
}

export interface RoleListAnswer {
  roles: readonly string[]
}

export interface AccountChange {
  /** Left out while the account has none. */
  phone?: string
  countryCode?: string
  nickName: string
  /** As the form began with them. What staff left as it was doesn't undo what its owner has changed meanwhile. */
  seenPhone: string
  seenNickName: string
  password?: string
  confirmPassword?: string
}
