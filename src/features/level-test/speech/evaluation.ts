/** Has the server judge a recorded word, and puts what can go wrong on the way into words. */
import { buildApiUrl } from '@/api/base-url'
import { requestOf } from '@/api/calls'
import { isSuccess } from '@/api/request'
import { firstText, toNumber, toRecord, toText } from '@/base/fields'
import { t, type MessageKey } from '@/locale/lookup'
import { evaluateWord } from '@/model/level-test/calls'
import { speakingReferenceWord } from '@/model/level-test/question-kinds'
import type { CefrQuestion } from '@/model/level-test/questions'
import { isPronunciationPass, toPhoneMarks, type SpokenWordEvaluation } from '@/model/level-test/results/pronunciation'
import { sendRequest } from '@/phone/network/http'
import { cefrAuthHeaders } from '@/records/level-test/guest-ticket'

const TIMEOUT_MS = 35_000

const toBase64 = (bytes: Uint8Array) => btoa(Array.from(bytes, byte => String.fromCharCode(byte)).join(''))

export async function evaluateSpokenWord(question: CefrQuestion, samples: Uint8Array): Promise<SpokenWordEvaluation> {
  const refText = speakingReferenceWord(question)
  if (!refText) throw new Error('WORD_REQUIRED')
  const fields = { refText, audioBase64: toBase64(samples), audioFormat: 'pcm' } as const
  const { path, ...request } = requestOf(evaluateWord, fields, { timeout: TIMEOUT_MS })
  const headers = await cefrAuthHeaders()
  const { statusCode, data } = await sendRequest({ url: buildApiUrl(path), headers, ...request })
  const answer = toRecord(data)
  if (!isSuccess(statusCode) || !answer.ok) {
    const text = firstText(answer, 'message', 'error') || t('cefrPage.scoringFailed')
    throw new Error(statusCode === 503 ? `XFYUN_ISE_NOT_CONFIGURED:${text}` : text)
  }
  const totalScore = toNumber(answer.totalScore) ?? 0
  return {
    refText,
    totalScore,
    accuracyScore: toNumber(answer.accuracyScore) ?? 0,
    phones: toPhoneMarks(answer.phones),
    rawXml: toText(answer.rawXml),
    passed: isPronunciationPass(totalScore),
  }
}

const WITH_CODE = 'cefrPage.scoringFailedWithCode'

/** The first match counts. The codes are the recorder's, and those that a server passes on from its judge. */
const FAILURE_TEXTS: readonly (readonly [RegExp, MessageKey])[] = [
  [/^MIC_PERMISSION_DENIED$/, 'cefrPage.micDenied'],
  [/^RECORD_TOO_SHORT$/, 'cefrPage.recordingTooShort'],
  [/^RECORD_(SILENT|EMPTY)$/, 'cefrPage.recordingSilent'],
  [/^WORD_REQUIRED$/, 'cefrPage.wordMissing'],
  [/PCM_NOT_SUPPORTED/, 'cefrPage.formatNotSupported'],
  [/XFYUN_ISE_NOT_CONFIGURED|讯飞语音评测未配置/, 'cefrPage.speakingNotSetUp'],
  [/SUNTONE_/, WITH_CODE],
  [/10223|11200|10105/, 'cefrPage.speakingNotActivated'],
  [/10313/, 'cefrPage.speakingKeysMismatch'],
  [/获取评测鉴权失败|503/, 'cefrPage.speakingUnavailable'],
  [/WS_(TIMEOUT|CLOSED|CONNECT)/, 'cefrPage.scoringUnreachable'],
  [/network|request:fail|WS_|请求/, 'cefrPage.scoringNetworkError'],
  [/XFYUN_ISE_/, WITH_CODE],
  [/XFYUN|ISE/, 'cefrPage.scoringUnavailable'],
]

export function speakingErrorText(error: unknown): string {
  const message = error instanceof Error ? error.message : toText(error)
  const known = FAILURE_TEXTS.find(([pattern]) => pattern.test(message))?.[1]
  if (known) return t(known).replace('{code}', () => message.replace(/^Error:\s*/, ''))
  const isReadable = message !== '' && message.length <= 160 && !message.includes('object Object')
  return isReadable ? message : t('cefrResult.recordingOrScoringFailed')
}
