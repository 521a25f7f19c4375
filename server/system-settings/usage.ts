/** Applies the limits of the system settings, and counts what their page shows. */
import type { FastifyRequest } from 'fastify'
import {
  LIMIT_SWITCHES,
  limitFieldNames,
  type LimitKind,
  type LimitRole,
  type OcrProvider,
} from '@/model/system-settings/settings'
import type { User } from '../account/records'
import { addressOf } from '../core/access'
import { dayInMalaysia } from '../core/days'
import type { Documents } from '../core/documents'
import { countEvent, DAY_MS, tooOften, waitFor } from '../core/limits'
import { ApiProblem, type Texts } from '../core/problem'
import { DailyUses, SystemSettings } from './records'

const TOO_MANY: Readonly<Record<LimitKind, readonly [code: string, Texts]>> = {
  img: ['MEDIA_LIMIT', ['图片发送次数已达上限', 'You have sent too many pictures']],
  audio: ['MEDIA_LIMIT', ['语音发送次数已达上限', 'You have sent too many voice messages']],
  video: ['MEDIA_LIMIT', ['视频发送次数已达上限', 'You have sent too many videos']],
  passport: ['TOO_MANY_SCANS', ['识别次数过多', 'Too many scans']],
  idcard: ['TOO_MANY_SCANS', ['识别次数过多', 'Too many scans']],
}

function limitRoleOf(user: User | null): LimitRole {
  if (user?.role === 'admin') return 'admin'
  if (user?.isCsAgent || user?.isSportCsAgent) return 'agent'
  return user?.role === 'sport_supervisor' ? 'supervisor' : (user?.role ?? 'user')
}

const eventOf = (kind: LimitKind, request: FastifyRequest) =>
  `limited-${kind} ${request.user?.id ?? addressOf(request)}`

export function requireWithinLimit(db: Documents, request: FastifyRequest, kind: LimitKind): void {
  const settings = db.read(SystemSettings)
  if (!settings[LIMIT_SWITCHES[kind]]) return
  const { daily, minute } = limitFieldNames(kind, limitRoleOf(request.user))
  const event = eventOf(kind, request)
  const wait = Math.max(waitFor(db, event, settings[daily], DAY_MS), waitFor(db, event, settings[minute], 60_000))
  if (wait > 0) throw tooOften(...TOO_MANY[kind], wait)
}

export function countAgainstLimit(db: Documents, request: FastifyRequest, kind: LimitKind): void {
  requireWithinLimit(db, request, kind)
  countEvent(db, eventOf(kind, request), DAY_MS)
}

export function addUse(db: Documents, service: string, amount: number): void {
  const uses = db.collection(DailyUses)
  const today = { service, day: dayInMalaysia(Date.now()) }
  const { id } = uses.first(today) ?? uses.insert({ ...today, amount: 0 })
  uses.update(id, use => (use.amount += amount))
}

export function useOf(db: Documents, service: string) {
  const since = (day: string) => db.collection(DailyUses).sum('amount', { service, day: { gte: day } })
  const today = dayInMalaysia(Date.now())
  return { today: since(today), month: since(today.slice(0, 7)), total: since('') }
}

/** Counted for the first provider that is switched on. Without one, no passport is read. */
export function countPassportRead(db: Documents): void {
  const settings = db.read(SystemSettings)
  const provider = settings.passportOcrProviderOrder.find(id => settings[`${id as OcrProvider}OcrEnabled`])
  if (!provider || !settings.passportOcrEnabled) {
    throw new ApiProblem(409, 'OCR_DISABLED', [
      '护照识别暂未开放，请手动填写',
      'Passport scanning is switched off. Please fill in by hand',
    ])
  }
  addUse(db, provider, 1)
}
