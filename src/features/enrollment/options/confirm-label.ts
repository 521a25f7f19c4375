import { t, type MessageKey } from '@/locale/lookup'

export type EnrollSheetMode = 'pay' | 'cart' | 'edit'

const LABELS = {
  edit: { hint: 'instDetail.sheetSaveHint', priced: 'instDetail.sheetSaveWithPrice' },
  cart: { hint: 'instDetail.sheetAddCartHint', priced: 'instDetail.sheetAddCartWithPrice' },
  pay: { hint: 'instDetail.confirmEnrollBtnHint', priced: 'instDetail.confirmEnrollBtn' },
} as const

/** The words on the button of an enroll sheet. `price` is "" until a period is chosen; the hint then says what to do. */
export function confirmLabel(mode: EnrollSheetMode, price: string, hintKey: MessageKey): string {
  const { hint, priced } = LABELS[mode]
  return price ? t(priced, { price }) : t(hint, { hint: t(hintKey) })
}
