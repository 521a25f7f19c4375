/** Pages that the browse history goes back, on the phone and on the server. */
export const MAX_HISTORY = 50
