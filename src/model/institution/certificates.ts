/** Accreditations that an institution shows, each perhaps with a picture of the certificate. */
import { firstText, toList, toRecord, toText } from '@/base/fields'
import { coerceMediaValueOrEmpty, type MediaValue } from '@/base/media-ref'
import type { AppLocale } from '@/locale/lookup'
import { pickByLocale } from '../text/bilingual'

export interface CertTag {
  label: string
  labelEn: string
  img: MediaValue
}

const CERT_TAG_PRESETS = [
  { id: 'moe_my', label: '马来西亚教育部认证', labelEn: 'MOE Malaysia Certified' },
  { id: 'british_council', label: 'British Council 官方授权', labelEn: 'British Council Authorized' },
  { id: 'cambridge', label: '剑桥英语授权培训中心', labelEn: 'Cambridge English Authorized Centre' },
  { id: 'ielts_partner', label: '雅思官方合作伙伴', labelEn: 'IELTS Official Partner' },
  { id: 'tesol_center', label: 'TESOL 国际认证机构', labelEn: 'TESOL International Certified' },
  { id: 'dual_lang', label: '双语教学认证', labelEn: 'Bilingual Teaching Certified' },
] as const

/** What identifies a tag in its library. */
export function customCertItemKey(tag: CertTag): string {
  return firstText(tag, 'label', 'labelEn')
}

function normalizeCertTag(tag: unknown): CertTag | null {
  const stored = toRecord(tag)
  const label = toText(stored.label)
  const labelEn = toText(stored.labelEn) || (CERT_TAG_PRESETS.find(preset => preset.label === label)?.labelEn ?? '')
  return label || labelEn ? { label, labelEn, img: coerceMediaValueOrEmpty(stored.img) } : null
}

/** Each tag once; the first one counts. */
export function normalizeCertTagList(list: unknown): CertTag[] {
  const tags = new Map<string, CertTag>()
  for (const stored of toList(list)) {
    const tag = normalizeCertTag(stored)
    if (tag && !tags.has(customCertItemKey(tag))) tags.set(customCertItemKey(tag), tag)
  }
  return [...tags.values()]
}

export function certTagDisplayLabel({ label, labelEn }: CertTag, locale: AppLocale): string {
  return pickByLocale(label, labelEn, locale)
}

/** What an administrator saves: the whole library, and those of it that are shown. */
export function splitCertTagSelection(
  library: readonly CertTag[],
  selectedKeys: readonly string[],
): { certTags: CertTag[]; certTagLibrary: CertTag[] } {
  const certTagLibrary = normalizeCertTagList(library)
  return { certTags: certTagLibrary.filter(tag => selectedKeys.includes(customCertItemKey(tag))), certTagLibrary }
}

/** What the editor begins with: every known tag, and the keys of those that are shown. */
export function splitCustomCertTags(
  certTags: readonly CertTag[] = [],
  certTagLibrary: readonly CertTag[] = [],
): { customCertTags: CertTag[]; certTagSelectedCustomLabels: string[] } {
  return {
    customCertTags: normalizeCertTagList([...certTagLibrary, ...certTags]),
    certTagSelectedCustomLabels: certTags.map(customCertItemKey),
  }
}

/** A copy of the list with the value added, or taken out when it was there. */
export function toggleLabelInList(list: readonly string[], label: string): string[] {
  return list.includes(label) ? list.filter(each => each !== label) : [...list, label]
}
