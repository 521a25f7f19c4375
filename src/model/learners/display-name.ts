import { hasHanCharacter } from '../text/han'
import { learnerProfilePlainName, resolveNameDisplayMode, UNNAMED, type NamedProfile } from './names'

/** "CHEN · SIQI" becomes "* · SIQI". */
function maskPinyinSurname(pinyin: string, revealed: boolean): string {
  const givenName = pinyin.split('·')[1]
  return revealed || givenName === undefined ? pinyin : `* · ${givenName.trim()}`
}

/** In English, pinyin stands in for an English name that nobody has typed. `toPinyin` gives "" where it can't spell one. */
export function learnerProfileDisplayName(
  profile: NamedProfile | undefined,
  toPinyin: (name: string) => string,
  revealed = false,
  locale?: string,
): string {
  if (!profile || resolveNameDisplayMode(profile, locale) === 'zh' || profile.nameEn.trim()) {
    return learnerProfilePlainName(profile, revealed, locale)
  }
  if (!hasHanCharacter(profile.nameZh)) return profile.nameZh.trim().toUpperCase() || UNNAMED
  return maskPinyinSurname(toPinyin(profile.nameZh), revealed) || learnerProfilePlainName(profile, revealed, locale)
}
