/** "user" is a family. */
export const ROLES = ['user', 'merchant', 'supervisor', 'sport_supervisor', 'admin'] as const
export type Role = (typeof ROLES)[number]
