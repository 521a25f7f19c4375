/** What phone and server both hold an order to. */
import type { Money } from '../money'

/** How long a submitted order waits to be paid. */
export const ORDER_PAY_HOURS = 24
export const ORDER_PAY_WINDOW_MS = ORDER_PAY_HOURS * 3_600_000

/** An order names the unpaid ones whose place it takes. */
export const MAX_REPLACED_ORDERS = 20

/** A million. Nothing that is sold here costs more, so a price above it is a mistake or an attack. */
const MAX_PRICE_CENTS = 100_000_000

export const isPriceTooHigh = (price: Money | null): boolean => price !== null && price.cents > MAX_PRICE_CENTS

/** Only for a price that names a sum can something be ordered; one in words ("面议") has to be asked for. */
export const canBePaid = (price: Money | null): boolean => Boolean(price?.cents) && !isPriceTooHigh(price)
