/** Accreditations that an institution shows, each perhaps with a picture of the certificate. */
import { firstText, toList, toRecord, toText } from '@/base/fields'
import { coerceMediaValueOrEmpty, type MediaValue } from '@/base/media-ref'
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
export function customCertItemKey(tag: unknown): string {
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
    const key = customCertItemKey(tag)
    if (tag && !tags.has(key)) tags.set(key, tag)
  }
  return [...tags.values()]
}

export function certTagDisplayLabel(tag: unknown, locale: unknown): string {
  const { label, labelEn } = toRecord(tag)
  return pickByLocale(toText(label), toText(labelEn), locale)
}

/** What an administrator saves: the whole library, and those of it that are shown. */
export function splitCertTagSelection(
  library: unknown,
  selectedKeys: unknown,
): { certTags: CertTag[]; certTagLibrary: CertTag[] } {
  const certTagLibrary = normalizeCertTagList(library)
  const selected = new Set(toList(selectedKeys).map(toText))
  return { certTags: certTagLibrary.filter(tag => selected.has(customCertItemKey(tag))), certTagLibrary }
}

/** What the editor begins with: every known tag, and the keys of those that are shown. */
export function splitCustomCertTags(
  certTags: unknown,
  certTagLibrary: unknown,
): { customCertTags: CertTag[]; certTagSelectedCustomLabels: string[] } {
  return {
    customCertTags: normalizeCertTagList([...toList(certTagLibrary), ...toList(certTags)]),
    certTagSelectedCustomLabels: normalizeCertTagList(certTags).map(customCertItemKey),
  }
}

/** A copy of the list with the value added, or taken out when it was there. */
export function toggleLabelInList(list: readonly string[] | null | undefined, value: unknown): string[] {
  const text = toText(value)
  const labels = [...toList(list)]
  const index = labels.indexOf(text)
  if (!text) return labels
  return index < 0 ? [...labels, text] : labels.filter((_, position) => position !== index)
}
