/** Of accounts. "user" is a family. */
export const ROLES = ['user', 'merchant', 'supervisor', 'sport_supervisor', 'admin'] as const
export type UserRole = (typeof ROLES)[number]
