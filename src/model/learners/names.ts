/** The name of a learner: checked, and masked for strips and lists. Names with pinyin are in ./display-name. */
import { countCodePoints } from '@/base/text'
import { hasHanCharacter, splitChineseName } from '../text/han'
import type { LearnerProfileForm } from './profiles'

export const UNNAMED = '未命名'

export type NamedProfile = Pick<LearnerProfileForm, 'nameZh' | 'nameEn' | 'nameDisplayMode'>

export function validateChineseName(text: string): { ok: true } | { ok: false; message: string } {
  const length = countCodePoints(text.trim())
  if (!length) return { ok: false, message: '请填写中文名' }
  if (!hasHanCharacter(text)) return { ok: false, message: '中文名请使用汉字' }
  if (length < 2) return { ok: false, message: '中文名至少 2 个字' }
  return length > 4 ? { ok: false, message: '中文名最多 4 个字' } : { ok: true }
}

/** A child without a Chinese name goes by the English one. An ID card always has a Chinese one. */
function needsChineseName({ nameEn, idCardNo }: Pick<LearnerProfileForm, 'nameEn' | 'idCardNo'>): boolean {
  return !nameEn.trim() || idCardNo !== ''
}

/** What a form marks as required. Where either name will do, it asks for the one that its reader is likelier to have. */
export function requiredName(
  form: Pick<LearnerProfileForm, 'nameZh' | 'nameEn' | 'idCardNo'>,
  locale: string,
): 'zh' | 'en' | '' {
  if (nameDisplayModeForLocale(locale) === 'en' && !form.nameZh.trim() && !form.idCardNo) return 'en'
  return needsChineseName(form) ? 'zh' : ''
}

export function validateLearnerName(form: Pick<LearnerProfileForm, 'nameZh' | 'nameEn' | 'idCardNo'>) {
  return form.nameZh.trim() || needsChineseName(form) ? validateChineseName(form.nameZh) : ({ ok: true } as const)
}

export function nameDisplayModeForLocale(locale: string): 'zh' | 'en' {
  return locale.toLowerCase().startsWith('en') ? 'en' : 'zh'
}

/** The stored mode counts only where no locale is given. */
export function resolveNameDisplayMode(profile: NamedProfile, locale?: string): 'zh' | 'en' {
  return nameDisplayModeForLocale(locale || profile.nameDisplayMode)
}

/** Hides the surname: "*思齐", "**娜娜". */
function maskChineseName(name: string, revealed = false): string {
  if (!name.trim()) return UNNAMED
  if (revealed) return name.trim()
  const { surname, givenName } = splitChineseName(name)
  return '*'.repeat(countCodePoints(surname)) + givenName
}

/** Never pinyin. A typed English name is never masked. */
export function learnerProfilePlainName(profile: NamedProfile | undefined, revealed = false, locale?: string): string {
  if (!profile) return UNNAMED
  const isEnglish = resolveNameDisplayMode(profile, locale) === 'en' || !profile.nameZh.trim()
  const english = isEnglish ? profile.nameEn.trim() : ''
  return english || maskChineseName(profile.nameZh, revealed || !hasHanCharacter(profile.nameZh))
}
