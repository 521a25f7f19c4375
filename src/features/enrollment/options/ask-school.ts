import { toText } from '@/base/fields'
import { t } from '@/locale/lookup'
import type { InstitutionRecord } from '@/model/institution/institution'
import { callPhone } from '@/phone/device/device'
import { showToast } from '@/phone/layers/feedback'

/** For what can't be ordered in the app: a school without classes, a class without a price. */
export function askSchool({ phone }: InstitutionRecord): void {
  const number = toText(phone).replace(/\s/g, '')
  showToast(t(number ? 'instDetail.contactEnroll' : 'instDetail.noPhone'))
  if (number) callPhone(number)
}
