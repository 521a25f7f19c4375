import { firstText, toRecord } from '@/base/fields'
import { interpolatingTranslate, translateMessage } from '@/locale/lookup'

/** What was read from a passport, one field a line. */
export function describePassport(result: unknown): string {
  const { raw } = toRecord(result)
  const name = firstText(result, 'nameZh') || firstText(raw, '姓名')
  const pinyin = firstText(result, 'nameEn') || firstText(raw, '姓名拼音') || firstText(result, 'name')
  const no = firstText(result, 'passportNo')
  const born = firstText(result, 'dob')
  const expires = firstText(result, 'passportExpiry')
  const lines = [
    name && interpolatingTranslate('msg.ocrName', { name }),
    pinyin && interpolatingTranslate('msg.ocrPinyin', { name: pinyin }),
    no && interpolatingTranslate('msg.ocrPassport', { no }),
    born && interpolatingTranslate('msg.ocrDob', { date: born }),
    expires && interpolatingTranslate('msg.ocrExpiry', { date: expires }),
  ]
  return lines.filter(Boolean).join('\n') || translateMessage('msg.ocrVerified')
}
