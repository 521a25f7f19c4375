export type Language = 'zh' | 'en'

export type BilingualText = Record<Language, string>

/** See `BilingualInput`. */
export type BilingualLayout = 'stacked' | 'tabs' | 'own'
