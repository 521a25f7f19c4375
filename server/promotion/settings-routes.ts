/*
 * Serves the commission settings and saves changes to them. A save is read field by field through
 * bounded readers that name the field they refuse, then merged onto the stored categories and
 * levels. The shares of sub and master must add up before anything is written, and the write takes
 * along the revision that the sender had seen. Both routes answer with the settings and their
 * current revision, for the next save to send back.
 */
import type { Sent } from '@/base/calls'
import { firstText, toRecord } from '@/base/fields'
import { readCommissionSettings, saveCommissionSettings } from '@/model/promotion/calls'
import {
  sharesAddUp,
  type AffiliateCommissionSettings,
  type CommissionSettingsChange,
} from '@/model/promotion/commission-settings'
import { requireUser } from '../core/access'
import { on } from '../core/calls'
import { flag, list, number, oneOf, readInput, record, wholeNumber } from '../core/input'
import { ApiProblem } from '../core/problem'
import type { Routes } from '../core/services'
import { seenRevision, settingRevision, writeSeenSetting } from '../core/versions'
import { AffiliateSettings } from './records'

/** A reader that refuses a number by the words on the administrator's page. */
function bounded(read: typeof number, label: string, min: number, max: number) {
  return (value: unknown): number => {
    const found = read({ min, max })(value)
    // Compared with undefined, so a valid 0 passes. Otherwise label and bounds go into the
    // message: 120 for percent('小代理分成') gives '小代理分成须为 0 至 100 的数字'.
    if (found !== undefined) return found
    // The wording depends on which function was passed, so hand over `wholeNumber` itself: a
    // wrapper around it would be described as 'a number'.
    const [zh, en] = read === wholeNumber ? ['整数', 'a whole number'] : ['数字', 'a number']
    throw new ApiProblem(400, 'INVALID_INPUT', [
      `${label}须为 ${min} 至 ${max} 的${zh}`,
      `${label} must be ${en} from ${min} to ${max}`,
    ])
  }
}
const percent = (label: string) => bounded(number, label, 0, 100)
const amount = (label: string) => bounded(number, label, 0, 100_000_000)

/**
 * maxCommissionPerOrder isn't in here because it may be null; readSettings reads it separately.
 * The two lists are only taken as records at this point, and their values are checked once each is
 * matched to a stored entry.
 */
const settingsInput = {
  bindWindowDays: bounded(wholeNumber, '绑定窗口', 1, 3650),
  repurchaseProtectMode: oneOf(['days', 'permanent']),
  repurchaseProtectDays: bounded(wholeNumber, '复购保护天数', 0, 3650),
  observeDays: bounded(wholeNumber, '观察期', 0, 365),
  defaultRatePercent: percent('全局默认比例'),
  categoryRates: list(record()),
  levelEnabled: flag(),
  levelPeriodMonths: bounded(wholeNumber, '统计滚动月数', 1, 120),
  levelTiers: list(record()),
  hierarchyEnabled: flag(),
  subAgentSharePercent: percent('小代理分成'),
  masterAgentSharePercent: percent('大代理管理奖'),
  allowPlatformDirectSub: flag(),
}

/** Categories and levels are the server's own: a request changes only their values. */
function readSettings(
  body: Sent<CommissionSettingsChange>,
  stored: AffiliateCommissionSettings,
): AffiliateCommissionSettings {
  const sent = readInput(body, settingsInput)
  // An absent cap counts as null, so a request without the field clears the stored cap, unlike an
  // absent category, which keeps its rate. A cap of 0 is not null and stays 0.
  const cap = toRecord(body).maxCommissionPerOrder ?? null
  return {
    ...sent,
    maxCommissionPerOrder: cap === null ? null : amount('单笔佣金封顶')(cap),
    categoryRates: stored.categoryRates.map(rate => {
      // A stored category that the request doesn't name stands in for itself. With a at 10 and b
      // at 5 stored, sending only a at 12 gives 12 and 5. Sent keys that aren't stored are
      // ignored, and of two entries with one key the first counts.
      const changed = sent.categoryRates.find(each => firstText(each, 'key') === rate.key) ?? rate
      return { ...rate, ...readInput(changed, { ratePercent: percent(`${rate.labelZh}的比例`) }) }
    }),
    levelTiers: stored.levelTiers.map(tier => {
      const changed = sent.levelTiers.find(each => firstText(each, 'key') === tier.key) ?? tier
      return {
        ...tier,
        ...readInput(changed, {
          minAmount: amount(`${tier.nameZh}的门槛金额`),
          addPercent: percent(`${tier.nameZh}的加成`),
        }),
      }
    }),
  }
}

const routes: Routes = (app, { db }) => {
  const answer = () => ({
    settings: db.read(AffiliateSettings),
    revision: settingRevision(db, AffiliateSettings),
  })
  on(app, readCommissionSettings, async () => answer())

  on(app, saveCommissionSettings, async request => {
    const { body } = request
    const settings = readSettings(body, db.read(AffiliateSettings))
    if (!sharesAddUp(settings.subAgentSharePercent, settings.masterAgentSharePercent)) {
      throw new ApiProblem(400, 'INVALID_SHARES', ['小代理+大代理须等于 100%', 'The two shares must add up to 100%'])
    }
    // Read apart from settingsInput, because readSettings spreads all that it reads there into the
    // settings to be stored.
    const { revision } = readInput(body, { revision: seenRevision })
    writeSeenSetting(db, requireUser(request), revision, AffiliateSettings, settings)
    return answer()
  })
}

export default routes
