import { firstText, toRecord } from '@/base/fields'
import { t } from '@/locale/lookup'
import { readPassportNames } from '@/model/arrival-card/recognition-merge'

/** What was read from a passport, one field a line. */
export function describePassport(result: unknown): string {
  const { nameZh: name, nameEn } = readPassportNames(toRecord(result))
  const pinyin = nameEn || firstText(result, 'name')
  const no = firstText(result, 'passportNo')
  const born = firstText(result, 'dob')
  const expires = firstText(result, 'passportExpiry')
  const lines = [
    name && t('msg.ocrName', { name }),
    pinyin && t('msg.ocrPinyin', { name: pinyin }),
    no && t('msg.ocrPassport', { no }),
    born && t('msg.ocrDob', { date: born }),
    expires && t('msg.ocrExpiry', { date: expires }),
  ]
  return lines.filter(Boolean).join('\n') || t('msg.ocrVerified')
}
