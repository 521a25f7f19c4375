/*
 * Types alone: `$t` in templates gets the signature of `t`, and the build's variables get names.
 * The import makes this a module, so `declare module 'vue'` adds to Vue's own types and the global
 * interface needs `declare global`.
 */
import type { t } from '@/locale/lookup'

declare module 'vue' {
  interface ComponentCustomProperties {
    $t: typeof t
  }
}

declare global {
  // Optional throughout, so the type checker makes readers deal with a variable that a build
  // doesn't set.
  interface ImportMetaEnv {
    readonly VITE_API_BASE_URL?: string
    readonly VITE_FORMER_API_HOST?: string
    readonly VITE_MEDIA_HOST_SINGAPORE?: string
    readonly VITE_MEDIA_HOST_MALAYSIA?: string
    readonly VITE_MEDIA_HOST_MAINLAND?: string
    readonly VITE_MEDIA_STORE_DOMAIN?: string
    readonly VITE_SAMPLE_PHOTO_HOST?: string
    readonly VITE_PRODUCT_SITE?: string
    readonly VITE_MINI_PROGRAM_ID?: string
    readonly VITE_WEBMAIL_MAINLAND?: string
    readonly VITE_WEBMAIL_INTERNATIONAL?: string
    readonly VITE_MDAC_SITE?: string
    readonly VITE_ICP_NUMBER?: string
    readonly VITE_ICP_SITE?: string
    readonly VITE_BANK_IMPORT_SCRIPTS_DIR?: string
    readonly VITE_DEV_PAGES?: 'on' | 'off'
  }
}
