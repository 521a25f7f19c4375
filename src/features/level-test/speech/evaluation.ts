/** Has the server judge a recorded word, and puts what can go wrong on the way into words. */
import { buildApiUrl } from '@/api/base-url'
import { isSuccess } from '@/api/request'
import { firstText, toNumber, toRecord, toText } from '@/base/fields'
import type { MessagePair } from '@/locale/family'
import { localText, t } from '@/locale/lookup'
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
  const { statusCode, data } = await sendRequest({
    url: buildApiUrl('/cefr/speech/evaluate-word'),
    method: 'POST',
    headers: await cefrAuthHeaders(),
    data: { refText, audioBase64: toBase64(samples), audioFormat: 'pcm' },
    timeout: TIMEOUT_MS,
  })
  const answer = toRecord(data)
  if (!isSuccess(statusCode) || !answer.ok) {
    const text = firstText(answer, 'message', 'error') || '评测失败'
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

const WITH_CODE = ['评测失败（{code}），请重录', 'Scoring failed ({code}). Record again'] as const

/** The first match counts. The codes are the recorder's, and those that a server passes on from its judge. */
const FAILURE_TEXTS: readonly (readonly [RegExp, MessagePair])[] = [
  [
    /^MIC_PERMISSION_DENIED$/,
    ['未获得麦克风权限，请在系统设置中开启', 'No access to the microphone. Allow it in the system settings'],
  ],
  [/^RECORD_TOO_SHORT$/, ['录音太短，请按住按钮至少 0.8 秒', 'Too short — hold at least 0.8s']],
  [
    /^RECORD_(SILENT|EMPTY)$/,
    ['未检测到有效声音，请靠近麦克风再试', 'No voice was heard. Move closer to the microphone'],
  ],
  [/^WORD_REQUIRED$/, ['题目缺少单词，请刷新后重试', 'The question has no word. Start the test again']],
  [/PCM_NOT_SUPPORTED/, ['录音格式不兼容，请更新应用后重试', 'This recording format is not supported. Update the app']],
  [
    /XFYUN_ISE_NOT_CONFIGURED|讯飞语音评测未配置/,
    ['口语评测服务未配置，请联系管理员', 'Speaking tests are not set up. Contact the administrator'],
  ],
  [/SUNTONE_/, WITH_CODE],
  [
    /10223|11200|10105/,
    [
      '当前应用未开通对应讯飞口语评测服务，请确认已添加「语音评测suntone」',
      'The speaking service is not activated: “语音评测suntone” is missing',
    ],
  ],
  [
    /10313/,
    ['讯飞 AppID 与 APIKey 不匹配，请核对控制台三项密钥', 'The AppID and APIKey of the speaking service do not match'],
  ],
  [/获取评测鉴权失败|503/, ['口语评测服务暂不可用，请稍后重试', 'Speaking tests are not available now. Try later']],
  [
    /WS_(TIMEOUT|CLOSED|CONNECT)/,
    ['评测连接失败，请检查网络或小程序 socket 合法域名', 'The scoring service cannot be reached. Check your network'],
  ],
  [/network|request:fail|WS_|请求/, ['网络异常，请检查网络后重录', 'Network error. Check it and record again']],
  [/XFYUN_ISE_/, WITH_CODE],
  [/XFYUN|ISE/, ['评测服务暂时不可用，请稍后重录', 'Scoring is not available now. Record again later']],
]

export function speakingErrorText(error: unknown): string {
  const message = error instanceof Error ? error.message : toText(error)
  const known = FAILURE_TEXTS.find(([pattern]) => pattern.test(message))?.[1]
  if (known) return localText(known).replace('{code}', () => message.replace(/^Error:\s*/, ''))
  const isReadable = message !== '' && message.length <= 160 && !message.includes('object Object')
  return isReadable ? message : t('cefrResult.recordingOrScoringFailedRecord')
}
