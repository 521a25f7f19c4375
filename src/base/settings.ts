/**
 * What a build of the app can be told by its environment (see README, "Settings").
 * Empty means: the server that delivered the app.
 */
export const API_BASE_SETTING: string = import.meta.env.VITE_API_BASE_URL ?? ''

/** A host name under which the API server could be reached before; stored addresses move to the present one. */
export const FORMER_API_HOST_SETTING: string = import.meta.env.VITE_FORMER_API_HOST ?? ''
