/** Stands apart from ./names, since it loads the pinyin table. */
import { chineseNameToPinyin } from '../text/pinyin'
import { learnerProfilePlainName, resolveNameDisplayMode, UNNAMED, type NamedProfile } from './names'

/** "CHEN · SIQI" becomes "* · SIQI". */
function maskPinyinSurname(pinyin: string, revealed: boolean): string {
  const givenName = pinyin.split('·')[1]
  return revealed || givenName === undefined ? pinyin : `* · ${givenName.trim()}`
}

/** In English, pinyin stands in for an English name that nobody has typed. */
export function learnerProfileDisplayName(
  profile: NamedProfile | undefined,
  revealed = false,
  locale?: string,
): string {
  if (!profile || resolveNameDisplayMode(profile, locale) === 'zh' || profile.nameEn.trim()) {
    return learnerProfilePlainName(profile, revealed, locale)
  }
  const pinyin = chineseNameToPinyin(profile.nameZh)
  return maskPinyinSurname(pinyin, revealed) || profile.nameZh.trim().toUpperCase() || UNNAMED
}
