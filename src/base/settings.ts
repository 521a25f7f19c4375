/**
 * What a build of the app can be told by its environment (see README, "Settings").
 * Empty means: the server that delivered the app.
 */
// The server reads some of the app's rules too, and has no such environment.
const environment: Partial<ImportMetaEnv> = import.meta.env ?? {}

export const API_BASE_SETTING = environment.VITE_API_BASE_URL ?? ''

/** A host name under which the API server could be reached before; stored addresses move to the present one. */
export const FORMER_API_HOST_SETTING = environment.VITE_FORMER_API_HOST ?? ''

/** Where the media store's buckets are read, each as "https://host". Empty: the API server keeps the media itself. */
export const MEDIA_HOST_SETTINGS = {
  singapore: environment.VITE_MEDIA_HOST_SINGAPORE ?? '',
  malaysia: environment.VITE_MEDIA_HOST_MALAYSIA ?? '',
  mainland: environment.VITE_MEDIA_HOST_MAINLAND ?? '',
}

/** The domain below which every bucket of the media store has its host. */
export const MEDIA_STORE_DOMAIN_SETTING = environment.VITE_MEDIA_STORE_DOMAIN ?? ''

/** The service whose photos stand for teachers in sample data. They count as no picture. */
export const SAMPLE_PHOTO_HOST_SETTING = environment.VITE_SAMPLE_PHOTO_HOST ?? ''

/** The app's web site, "https://host": links to it open in the app, and shared cards carry them. */
export const PRODUCT_SITE_SETTING = environment.VITE_PRODUCT_SITE ?? ''

/** The mini-program of the chat app that shared cards open. */
export const MINI_PROGRAM_ID_SETTING = environment.VITE_MINI_PROGRAM_ID ?? 'gh_tarnwell'

/** The domains that make an e-mail address of a bare account name. */
export const WEBMAIL_DOMAIN_SETTINGS = {
  mainland: environment.VITE_WEBMAIL_MAINLAND ?? 'qq.com',
  international: environment.VITE_WEBMAIL_INTERNATIONAL ?? 'gmail.com',
}

/** The operator's ICP filing number, which the about page shows, and the national site on which it can be looked up. */
export const ICP_NUMBER_SETTING = environment.VITE_ICP_NUMBER ?? ''
export const ICP_SITE_SETTING = environment.VITE_ICP_SITE ?? 'https://beian.miit.gov.cn/'

/** The official site of the arrival card, "https://host". Empty: the server's practice copy. */
export const MDAC_SITE_SETTING = environment.VITE_MDAC_SITE ?? ''

/** The folder on an administrator's desktop computer that holds the scripts for importing question banks. */
export const BANK_IMPORT_SCRIPTS_DIR = environment.VITE_BANK_IMPORT_SCRIPTS_DIR ?? 'C:\\Tarnwell\\scripts'
