/** Questions and comments carry text; the server speaks it when it is played. */
import { buildApiUrl } from '@/api/base-url'
import { requestOf } from '@/api/calls'
import { readAccessToken } from '@/api/tokens'
import { speakText } from '@/model/level-test/calls'
import { createSound, type Sound } from '@/phone/capture/sound'
import { downloadFile } from '@/phone/network/http'
import { cefrAuthHeaders, withGuestTicketQuery } from '@/records/level-test/guest-ticket'

const DOWNLOAD_TIMEOUT_MS = 30_000

export const SPEECH_FAILED_TEXT = 'cefrPage.playbackFailed'

type SpeechOutcome = 'played' | 'stopped' | 'failed'

/** A player can't send the access token, so a signed-in person's audio is downloaded first. */
async function resolveTtsAudioSource(text: string, lang?: 'zh'): Promise<string> {
  const url = buildApiUrl(requestOf(speakText, { text, lang }).path)
  if (!readAccessToken()) return withGuestTicketQuery(url)
  const headers = await cefrAuthHeaders()
  const { statusCode, tempFilePath } = await downloadFile({ url, headers, timeout: DOWNLOAD_TIMEOUT_MS })
  if (!tempFilePath) throw new Error(`TTS_DOWNLOAD_${statusCode}`)
  return tempFilePath
}

/** A voice says one thing at a time. */
function createVoice(lang?: 'zh') {
  let stopSpeaking = () => {}

  /** Says the texts one after the other, in place of what it was saying. Never rejects. */
  function say(...texts: string[]): Promise<SpeechOutcome> {
    stopSpeaking()
    // All are asked for at once, so that no gap opens between them.
    const sources = texts
      .map(text => text.trim())
      .filter(Boolean)
      .map(text => resolveTtsAudioSource(text, lang).catch(() => ''))

    return new Promise(resolve => {
      let isStopped = false
      let sound: Sound | undefined
      stopSpeaking = () => {
        isStopped = true
        sound?.release()
        resolve('stopped')
      }
      async function playFrom(at: number): Promise<void> {
        sound?.release()
        const source = await sources[at]
        if (isStopped) return
        if (!source) return resolve(at < sources.length ? 'failed' : 'played')
        sound = createSound(source)
        sound.on('end', () => void playFrom(at + 1))
        sound.on('error', () => resolve('failed'))
        sound.play()
      }
      void playFrom(0)
    })
  }

  return { say, stop: () => stopSpeaking() }
}

export const questionVoice = createVoice()
export const commentVoice = createVoice('zh')

/** `number` is the question's place among the listening questions, from 1. */
export function listeningCueText(number: number): string {
  return `Listening ${Math.max(1, number)}`
}

export function playListeningPrompt(text: string, number: number): Promise<SpeechOutcome> {
  return questionVoice.say(listeningCueText(number), text)
}
