/** What the pronunciation judge says of a spoken word. */
import { isRecord, toList, toNumber, toText } from '@/base/fields'

const PASS_MARK = 60

interface PhoneMark {
  readonly content: string
  /** The judge's codes; 0 when the sound was right. 16: left out, 128: replaced by another one. */
  readonly dpMessage: number
  /** 1: mispronounced. */
  readonly perrMsg: number
}

export interface SpeakingScore {
  /** From 0 to 100, as is `accuracyScore`. */
  readonly totalScore: number
  readonly accuracyScore: number
  /** The word that was to be said. */
  readonly refText: string
  readonly phones: readonly PhoneMark[]
}

export interface SpokenWordEvaluation extends SpeakingScore {
  readonly rawXml: string
  readonly passed: boolean
}

export interface EvaluationAnswer extends Omit<SpokenWordEvaluation, 'refText' | 'passed'> {
  readonly ok: true
}

export interface GuestTicketAnswer {
  readonly ticket: string
  readonly expiresInSec: number
}

export function toPhoneMarks(list: unknown): PhoneMark[] {
  return toList(list)
    .filter(isRecord)
    .map(mark => ({
      content: toText(mark.content),
      dpMessage: toNumber(mark.dpMessage) ?? 0,
      perrMsg: toNumber(mark.perrMsg) ?? 0,
    }))
}

export function isPronunciationPass(totalScore: number, passMark = PASS_MARK): boolean {
  return totalScore >= passMark
}

export function phoneToneGrade({ dpMessage, perrMsg }: PhoneMark): 'good' | 'warn' | 'bad' {
  if (dpMessage === 0 && perrMsg === 0) return 'good'
  return dpMessage === 16 || dpMessage === 128 || perrMsg === 1 ? 'bad' : 'warn'
}
