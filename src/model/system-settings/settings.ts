/** What administrators set for the whole platform. The app edits these records, and the server applies them. */
import { toText } from '@/base/fields'

/** Has to be typed before all orders are cleared, and is sent along. */
export const CLEAR_ALL_PHRASE = 'quoisjhfn'

/** Classes of user for the limits, which are not quite the roles. */
export const LIMIT_ROLE_KEYS = ['user', 'agent', 'admin', 'supervisor', 'merchant'] as const
export type LimitRole = (typeof LIMIT_ROLE_KEYS)[number]

type Limit = readonly [daily: number, perMinute: number]

const SCANS = { user: [50, 10], agent: [200, 30], admin: [200, 30], supervisor: [100, 20], merchant: [80, 15] } as const

const LIMIT_DEFAULTS = {
  img: { user: [30, 6], agent: [200, 30], admin: [200, 30], supervisor: [100, 20], merchant: [80, 15] },
  audio: { user: [20, 4], agent: [100, 15], admin: [200, 30], supervisor: [100, 20], merchant: [80, 15] },
  video: { user: [5, 1], agent: [30, 3], admin: [100, 5], supervisor: [50, 3], merchant: [40, 3] },
  passport: SCANS,
  idcard: SCANS,
} satisfies Record<string, Record<LimitRole, Limit>>

export type LimitKind = keyof typeof LIMIT_DEFAULTS
type LimitField = `${LimitKind}${Capitalize<LimitRole>}${'Daily' | 'PerMinute'}`

/** "imgUserDaily" and "imgUserPerMinute". */
export function limitFieldNames(kind: LimitKind, role: LimitRole): { daily: LimitField; minute: LimitField } {
  const name = (role[0]!.toUpperCase() + role.slice(1)) as Capitalize<LimitRole>
  return { daily: `${kind}${name}Daily`, minute: `${kind}${name}PerMinute` }
}

/** The switch under which each kind of limit holds. */
export const LIMIT_SWITCHES = {
  img: 'csImgLimitsEnabled',
  audio: 'csImgLimitsEnabled',
  video: 'csImgLimitsEnabled',
  passport: 'passportRateLimitEnabled',
  idcard: 'idcardRateLimitEnabled',
} as const

const limitDefaults = Object.fromEntries(
  (Object.keys(LIMIT_DEFAULTS) as LimitKind[]).flatMap(kind =>
    LIMIT_ROLE_KEYS.flatMap(role => {
      const { daily, minute } = limitFieldNames(kind, role)
      return [daily, minute].map((field, place) => [field, LIMIT_DEFAULTS[kind][role][place]])
    }),
  ),
) as Record<LimitField, number>

export const OCR_PROVIDERS = ['baidu', 'tencent', 'aliyun'] as const
export type OcrProvider = (typeof OCR_PROVIDERS)[number]

/** A limit of 0 is none. */
export const SYSTEM_SETTINGS_DEFAULTS = {
  ...limitDefaults,
  enrollmentOrderEnabled: true,
  levelTestOpen: true,
  csImgLimitsEnabled: true,
  profileChangeLimitEnabled: true,
  profileChangeWindowDays: 30,
  profileChangeMaxCount: 5,
  profileChangeDailyMax: 30,
  reviewRateLimitEnabled: true,
  reviewMaxPerUserPerDay: 3,
  reviewMaxInstitutionsPerUserPerDay: 2,
  passportRateLimitEnabled: true,
  idcardRateLimitEnabled: true,
  passportOcrEnabled: true,
  passportOcrProviderOrder: OCR_PROVIDERS as readonly string[],
  baiduOcrEnabled: true,
  tencentOcrEnabled: true,
  aliyunOcrEnabled: true,
  baiduOcrAppId: '',
  tencentOcrRegion: 'ap-guangzhou',
  smsRateLimitEnabled: true,
  smsCodeTtlSec: 300,
  smsCooldownSec: 60,
  smsPerHour: 3,
  smsPerDay: 10,
  smsIpPerHour: 40,
  /** The last day on which an account may do everything without proving its phone number: "2026-07-01", or none. */
  phoneReverifyDeadlineDate: null as string | null,
}
export type SystemSettings = typeof SYSTEM_SETTINGS_DEFAULTS

/** The names of those that are a number, say. */
export type SettingOf<Value> = {
  [Name in keyof SystemSettings]: SystemSettings[Name] extends Value ? Name : never
}[keyof SystemSettings]

/** Access keys go to the server, and never come back. */
export const OCR_KEY_FIELDS = [
  'baiduOcrApiKey',
  'baiduOcrSecretKey',
  'tencentOcrSecretId',
  'tencentOcrSecretKey',
  'aliyunOcrAccessKeyId',
  'aliyunOcrAccessKeySecret',
] as const
export type OcrKeyField = (typeof OCR_KEY_FIELDS)[number]

/** Providers come as a list or as "tencent, baidu". */
export function providerList(value: unknown): string[] {
  const names = Array.isArray(value) ? value : toText(value).split(',')
  return names.map(toText).filter(Boolean)
}

export const TRANSLATE_SETTINGS_DEFAULTS = {
  autoEnabled: true,
  /** Translating goes on beyond the limits. */
  paidEnabled: false,
  dailyCharLimit: 200_000,
  monthlyCharLimit: 4_500_000,
  maxRetries: 3,
  providerOrder: ['tencent', 'aliyun'],
}
export type TranslateSettings = typeof TRANSLATE_SETTINGS_DEFAULTS
