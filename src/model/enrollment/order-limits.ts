/** What phone and server both hold an order to. */

/** How long a submitted order waits to be paid. */
export const ORDER_PAY_HOURS = 24
export const ORDER_PAY_WINDOW_MS = ORDER_PAY_HOURS * 3_600_000

/** An order names the unpaid ones whose place it takes. */
export const MAX_REPLACED_ORDERS = 20
