import { createCipheriv, randomBytes } from 'node:crypto'
import type { FastifyRequest } from 'fastify'
import { toDateKey } from '@/base/dates'
import {
  readOcrQuota,
  readSystemSettings,
  readTranslateSettings,
  saveSystemSettings,
  saveTranslateSettings,
} from '@/model/system-settings/calls'
import {
  OCR_KEY_FIELDS,
  OCR_PROVIDERS,
  providerList,
  SYSTEM_SETTINGS_DEFAULTS,
  type OcrKeyField,
  type SettingOf,
} from '@/model/system-settings/settings'
import type { PassportOcrQuota, SystemSettingsAnswer } from '@/model/system-settings/settings-answers'
import { AppConfig } from '../app/records'
import { requireUser } from '../core/access'
import { on } from '../core/calls'
import { startOfToday } from '../core/days'
import { flag, list, oneOf, optional, readChanges, readInput, text, wholeNumber } from '../core/input'
import { DAY_MS, HOUR_MS } from '../core/limits'
import { textFor } from '../core/problem'
import { secretFor } from '../core/secrets'
import type { Routes } from '../core/services'
import { seenRevision, settingRevision, writeSeenSetting } from '../core/versions'
import { textsSentWithin } from '../sign-in/text-codes'
import { OcrKeys, SystemSettings, TranslateSettings } from './records'
import { useOf } from './usage'

const providers = <const Name extends string>(names: readonly Name[]) => {
  const read = list(oneOf(names), { min: 1, max: names.length })
  return (value: unknown) => read([...new Set(providerList(value))])
}

const switchesAndLimits = Object.fromEntries(
  Object.entries(SYSTEM_SETTINGS_DEFAULTS).map(([name, value]) => [
    name,
    typeof value === 'boolean' ? flag() : wholeNumber({ max: 1_000_000 }),
  ]),
) as Record<SettingOf<boolean>, ReturnType<typeof flag>> & Record<SettingOf<number>, ReturnType<typeof wholeNumber>>

const settingsInput = {
  ...switchesAndLimits,
  enrollmentOrderEnabled: flag(),
  levelTestOpen: flag(),
  profileChangeWindowDays: wholeNumber({ min: 1, max: 3650 }),
  // With a shorter life nobody could sign in by a code.
  smsCodeTtlSec: wholeNumber({ min: 30, max: DAY_MS / 1000 }),
  smsCooldownSec: wholeNumber({ max: DAY_MS / 1000 }),
  passportOcrProviderOrder: providers(OCR_PROVIDERS),
  baiduOcrAppId: text({ max: 100 }),
  tencentOcrRegion: text({ max: 100 }),
  phoneReverifyDeadlineDate: optional(value => toDateKey(value) || undefined),
}

const keysInput = Object.fromEntries(OCR_KEY_FIELDS.map(name => [name, text({ max: 500 })])) as Record<
  OcrKeyField,
  ReturnType<typeof text>
>

const translateInput = {
  autoEnabled: flag(),
  paidEnabled: flag(),
  dailyCharLimit: wholeNumber(),
  monthlyCharLimit: wholeNumber(),
  maxRetries: wholeNumber({ max: 100 }),
  providerOrder: providers(['tencent', 'aliyun']),
}

const routes: Routes = (app, { db }) => {
  function encrypt(key: string): string {
    const nonce = randomBytes(12)
    const cipher = createCipheriv('aes-256-gcm', Buffer.from(secretFor('ocr-keys', db), 'base64url'), nonce)
    return Buffer.concat([nonce, cipher.update(key), cipher.final(), cipher.getAuthTag()]).toString('base64url')
  }

  function quotaFor(request: FastifyRequest): PassportOcrQuota {
    const remainingLabel = textFor(request, ['本地示例识别，不消耗额度', 'Read from local samples, at no cost'])
    const items = OCR_PROVIDERS.map(id => {
      const { month, total } = useOf(db, id)
      return { id, monthUsed: month, totalUsed: total, remainingLabel, freeHint: '', exhausted: false }
    })
    return { items, note: '' }
  }

  function answerFor(request: FastifyRequest): SystemSettingsAnswer {
    const keys = db.read(OcrKeys)
    const configured = Object.fromEntries(OCR_KEY_FIELDS.map(name => [`${name}Configured`, name in keys]))
    const sinceMidnight = Date.now() - startOfToday()
    return {
      settings: { ...db.read(SystemSettings), ...db.read(AppConfig), ...configured },
      smsUsage: { thisHour: textsSentWithin(db, sinceMidnight % HOUR_MS), today: textsSentWithin(db, sinceMidnight) },
      passportOcrQuota: quotaFor(request),
      revision: settingRevision(db, SystemSettings),
    }
  }

  on(app, readSystemSettings, async request => answerFor(request))

  on(app, saveSystemSettings, async request => {
    const config = db.read(AppConfig)
    const {
      enrollmentOrderEnabled = config.enrollmentOrderEnabled,
      levelTestOpen = config.levelTestOpen,
      ...changes
    } = readChanges(request.body, settingsInput)
    const keys = Object.entries(readChanges(request.body, keysInput)).flatMap(([name, key]) =>
      key ? [[name, encrypt(key)]] : [],
    )
    const { revision } = readInput(request.body, { revision: seenRevision })
    db.transaction(() => {
      const settings = { ...db.read(SystemSettings), ...changes }
      writeSeenSetting(db, requireUser(request), revision, SystemSettings, settings)
      db.write(OcrKeys, { ...db.read(OcrKeys), ...Object.fromEntries(keys) })
      db.write(AppConfig, { enrollmentOrderEnabled, levelTestOpen })
    })
    return answerFor(request)
  })

  on(app, readOcrQuota, async request => quotaFor(request))

  on(app, readTranslateSettings, async () => {
    const { today, month } = useOf(db, 'translation')
    return {
      settings: db.read(TranslateSettings),
      usage: { dayChars: today, monthChars: month },
      // This server translates from samples.
      providers: { tencent: false, aliyun: false },
      revision: settingRevision(db, TranslateSettings),
    }
  })

  on(app, saveTranslateSettings, async request => {
    const settings = { ...db.read(TranslateSettings), ...readChanges(request.body, translateInput) }
    const { revision } = readInput(request.body, { revision: seenRevision })
    writeSeenSetting(db, requireUser(request), revision, TranslateSettings, settings)
    return { ok: true, revision: settingRevision(db, TranslateSettings) }
  })
}

export default routes
