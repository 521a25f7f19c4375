/** One voice from the press of the finger until it is used, turned into text or thrown away. */
import { onScopeDispose, ref, shallowRef } from 'vue'
import { toText } from '@/base/fields'
import { t } from '@/locale/lookup'
import { ensureMicPermission, isMicPermissionKnownGranted } from '@/media/upload/mic-permission'
import {
  cancelRecording,
  isNothingRecorded,
  RECORD_MAX_MS,
  startRecording,
  stopRecordingAndVerifyFile,
} from '@/media/upload/recorder'
import { uploadReviewAudio } from '@/media/upload/review-uploads'
import { showToast } from '@/phone/layers/feedback'
import { stopPlayback } from '../media/use-playback-turn'
import { wordsOf } from '../use-action'

export const HOLD_MAX_SECONDS = RECORD_MAX_MS / 1000

/** A WAV file. `url` is set when the server has it already, since it was sent there to be recognised. */
export type HeldVoice = Awaited<ReturnType<typeof stopRecordingAndVerifyFile>> & { url?: string }

export interface VoiceHoldOptions {
  /** A shorter hold is dropped without a word. */
  readonly minHoldMs: number
  /** When the recognition fails, the panel stays, so that the recording can still be used as it is. */
  readonly keepsUnrecognised?: boolean
  /** Takes the recording. When it gives false, the recording stays for another try; when it rejects, its message is shown. */
  readonly useVoice: (voice: HeldVoice) => unknown
  /** Takes the recognised text. When it gives false, the text stays on screen for another try. */
  readonly useText: (text: string, voice: HeldVoice) => unknown
}

export type VoiceZone = 'cancel' | 'transcribe'

export function useVoiceHold(options: VoiceHoldOptions) {
  const phase = ref<'idle' | 'holding' | 'stopping' | 'transcribing' | 'reviewing'>('idle')
  const isSending = ref(false)
  const seconds = ref(0)
  const zone = ref<VoiceZone | null>(null)
  const transcript = ref('')
  const recorded = shallowRef<HeldVoice | null>(null)
  let startedAt = 0
  let counter: ReturnType<typeof setInterval> | undefined
  /** Rises when a voice is given up, so that what still comes of it is dropped. */
  let take = 0

  function tell(error: unknown, fallback: string): void {
    // Whoever has held the button long enough hears of it, too, when the phone has recorded nothing.
    showToast((!isNothingRecorded(error) && wordsOf(error)) || fallback, { duration: 3000 })
  }

  async function begin(): Promise<void> {
    if (phase.value !== 'idle' || isSending.value) return
    const mine = ++take
    try {
      if (!isMicPermissionKnownGranted()) await ensureMicPermission()
    } catch (error) {
      return showToast(wordsOf(error) || t('common.microphoneIsNeeded'))
    }
    if (mine !== take) return
    stopPlayback()
    phase.value = 'holding'
    seconds.value = 0
    startedAt = Date.now()
    const countSeconds = () => {
      if (mine !== take || phase.value !== 'holding') return
      counter = setInterval(() => ++seconds.value >= HOLD_MAX_SECONDS && release(), 1000)
    }
    try {
      startRecording(RECORD_MAX_MS, 'wav').then(countSeconds, () => {})
    } catch (error) {
      discard()
      tell(error, t('common.recordingNotStarted'))
    }
  }

  function discard(): void {
    if (phase.value === 'holding') cancelRecording()
    clearInterval(counter)
    take++
    phase.value = 'idle'
    zone.value = recorded.value = null
    transcript.value = ''
  }

  /** With `isCutOff` the phone has taken the finger away, as for a call: then nothing goes out unasked. */
  async function release({ isCutOff = false } = {}): Promise<void> {
    // The phone's question about the microphone has taken the finger away. Nothing must record without one.
    if (phase.value === 'idle') take++
    if (phase.value !== 'holding') return
    clearInterval(counter)
    if (Date.now() - startedAt < options.minHoldMs) return discard()
    if (zone.value === 'transcribe') return transcribe()
    if (zone.value !== 'cancel') return sendAtOnce(isCutOff)
    discard()
    showToast(t('common.cancelled'))
  }

  async function sendAtOnce(asksFirst: boolean): Promise<void> {
    const mine = take
    phase.value = 'stopping'
    try {
      const voice = await stopRecordingAndVerifyFile()
      if (mine === take && (asksFirst || (await options.useVoice(voice)) === false) && mine === take) {
        recorded.value = voice
        phase.value = 'reviewing'
        return
      }
    } catch (error) {
      tell(error, t('common.recordingFailed'))
    }
    if (mine === take) discard()
  }

  async function transcribe(): Promise<void> {
    const mine = take
    phase.value = 'transcribing'
    try {
      const voice = await stopRecordingAndVerifyFile()
      if (mine === take) recorded.value = voice
      const answer = await uploadReviewAudio(voice.tempFilePath, 'wav')
      if (mine !== take) return
      recorded.value = { ...voice, url: answer.url }
      transcript.value = toText(answer.text)
      phase.value = 'reviewing'
      if (!transcript.value) showToast(toText(answer.asrError) || t('reviewWrite.noTranscript'), { duration: 2500 })
    } catch (error) {
      if (mine !== take) return
      tell(error, t('common.recognitionFailedRetry'))
      if (options.keepsUnrecognised && recorded.value) phase.value = 'reviewing'
      else discard()
    }
  }

  /** The panel stays when the work fails. */
  async function sendFromPanel(work: (voice: HeldVoice) => unknown, failureText: string): Promise<void> {
    if (!recorded.value || isSending.value) return
    isSending.value = true
    try {
      if ((await work(recorded.value)) !== false) discard()
    } catch (error) {
      tell(error, failureText)
    } finally {
      isSending.value = false
    }
  }

  const sendVoice = () => sendFromPanel(options.useVoice, t('common.uploadFailedRetry'))

  async function sendText(): Promise<void> {
    if (!transcript.value) return showToast(t('common.nothingToSend'))
    await sendFromPanel(voice => options.useText(transcript.value, voice), t('chat.sendFailed'))
  }

  onScopeDispose(discard)

  return { phase, isSending, seconds, zone, transcript, begin, release, discard, sendVoice, sendText }
}
