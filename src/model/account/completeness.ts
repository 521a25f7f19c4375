/** What a profile still lacks. Without a user nothing is lacking. */
import { isRecord, toText } from '@/base/fields'

type Profile = { nickName?: unknown; avatarUrl?: unknown } | null | undefined

/** A name that the account was given when it was opened. */
export function isDefaultNickname(user: Profile): boolean {
  return !!user && /^(微信用户|用户\d*|User \d+)?$/.test(toText(user.nickName))
}

export function isAvatarMissing(user: Profile): boolean {
  return !!user && !toText(isRecord(user.avatarUrl) ? user.avatarUrl.key : user.avatarUrl)
}

export function isProfileIncomplete(user: Profile): boolean {
  return isAvatarMissing(user) || isDefaultNickname(user)
}
