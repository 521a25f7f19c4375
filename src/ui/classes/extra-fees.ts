import { t } from '@/locale/lookup'
import {
  formatFeeWithCurrency,
  resolveExtraFeesCurrency,
  tuitionIncludesExtraFees,
  type FeeFields,
} from '@/model/tuition/tuition-fees'

/** What a school charges besides tuition, "注册费" and "RM 150"; nothing while it has switched its fees off. */
export function listExtraFees(inst: FeeFields): { name: string; price: string }[] {
  if (!tuitionIncludesExtraFees(inst)) return []
  const priceOf = (fee = '') => formatFeeWithCurrency(fee, resolveExtraFeesCurrency(inst))
  return [
    { name: t('instDetail.regFee'), price: priceOf(inst.registrationFee) },
    { name: t('instDetail.bookFee'), price: priceOf(inst.bookFee) },
    { name: t('instDetail.internationalFee'), price: priceOf(inst.internationalFee) },
  ].filter(fee => fee.price)
}
