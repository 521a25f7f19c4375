/**
 * What a build of the app can be told by its environment (see README, "Settings").
 * Empty means: the server that delivered the app.
 */
export const API_BASE_SETTING: string = import.meta.env.VITE_API_BASE_URL ?? ''
