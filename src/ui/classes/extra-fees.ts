import { translateMessage } from '@/locale/lookup'
import { formatFeeWithCurrency, resolveExtraFeesCurrency, type FeeFields } from '@/model/tuition/tuition-fees'

/** What a school charges besides tuition: "注册费" and "RM 150". */
export function listExtraFees(inst: FeeFields): { name: string; price: string }[] {
  const priceOf = (fee: unknown) => formatFeeWithCurrency(fee, resolveExtraFeesCurrency(inst))
  return [
    { name: translateMessage('instDetail.regFee'), price: priceOf(inst.registrationFee) },
    { name: translateMessage('instDetail.bookFee'), price: priceOf(inst.bookFee) },
    { name: translateMessage('instDetail.internationalFee'), price: priceOf(inst.internationalFee) },
  ].filter(fee => fee.price)
}
