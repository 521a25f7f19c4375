/** A band's settings as the form's inputs hold them. */
import { BANK_IMPORT_SCRIPTS_DIR } from '@/base/settings'
import { displayLevelOf, type CefrBand } from '@/model/level-test/bands'
import type { BandSettings } from '@/model/level-test/calls'
import type { CefrQuestion } from '@/model/level-test/questions'
import {
  effectiveLinkedBankKey,
  inferSectionParamsFromQuestions,
  linkedBankRatioFromInputs,
  normalizeLinkedBankRatio,
  sectionParamsForAgeKey,
  type CefrSectionParams,
  type LinkedBankRatio,
} from '@/model/level-test/section-params'

export interface BandForm {
  rangeLabel: string
  cefrDisplay: string
  vocabCap: string
  timeLimitMin: string
  cambridgeExam: string
  adaptScenario: string
  linkedBankKey: string
  linkedBankRatioCurrent: string
  linkedBankRatioLinked: string
  sectionParams: CefrSectionParams
}

export const patchKeyOf = (band: CefrBand) => band.ageKey || band.bankKey

export function ratioTextsOf({ current, linked }: LinkedBankRatio) {
  return { linkedBankRatioCurrent: String(current), linkedBankRatioLinked: String(linked) }
}

export function bandFormOf(band: CefrBand, builtInQuestions: readonly CefrQuestion[]): BandForm {
  const key = patchKeyOf(band)
  return {
    rangeLabel: band.rangeLabel,
    cefrDisplay: displayLevelOf(band),
    vocabCap: String(band.vocabCap ?? band.poolCap ?? ''),
    timeLimitMin: String(band.timeLimitMin || ''),
    cambridgeExam: band.cambridgeExam,
    adaptScenario: band.adaptScenario ?? '',
    linkedBankKey: effectiveLinkedBankKey(key, band.linkedBankKey),
    ...ratioTextsOf(normalizeLinkedBankRatio(band.linkedBankRatio)),
    sectionParams: sectionParamsForAgeKey(key, band.sectionParams ?? inferSectionParamsFromQuestions(builtInQuestions)),
  }
}

export function bandPatchOf(form: BandForm, key: string): BandSettings {
  const { rangeLabel, cefrDisplay, cambridgeExam, adaptScenario } = form
  return {
    rangeLabel,
    cefrDisplay,
    vocabCap: Number(form.vocabCap),
    timeLimitMin: Number(form.timeLimitMin),
    cambridgeExam,
    adaptScenario,
    linkedBankKey: effectiveLinkedBankKey(key, form.linkedBankKey),
    linkedBankRatio: linkedBankRatioFromInputs(form.linkedBankRatioCurrent, form.linkedBankRatioLinked),
    sectionParams: sectionParamsForAgeKey(key, form.sectionParams),
  }
}

/** It is pasted into a shell, so no field of the band may add a command of its own. */
export function importCommandOf(band: CefrBand, typedLabel: string): string {
  const key = patchKeyOf(band)
  const bankKey = band.bankKey || key
  if (!/^[\w-]+$/.test(key + bankKey)) return ''
  const name = (typedLabel.trim() || band.rangeLabel || band.ageLabel || band.txtFile || '').replace(
    /[\p{Cc}\p{Zl}\p{Zp}]/gu,
    '',
  )
  const script = (file: string) => `python "${BANK_IMPORT_SCRIPTS_DIR}\\${file}"`
  const command = key === '5-below' ? script('import-pre-a1-5below.py') : `${script('import-cefr-banks.py')} ${bankKey}`
  return name ? `${command}\n# 桌面 TXT：${name}.txt` : command
}
