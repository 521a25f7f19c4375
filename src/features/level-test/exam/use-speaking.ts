/** A spoken question: its guide is read out, the word is recorded while a finger holds, and judged once. */
import { computed, ref, shallowReactive } from 'vue'
import { t } from '@/locale/lookup'
import { isMicPermissionKnownGranted, rememberMicPermission } from '@/media/upload/mic-permission'
import { isSpeakingWordRead } from '@/model/level-test/question-kinds'
import { requestPermission } from '@/phone/device/permissions'
import { showToast } from '@/phone/layers/feedback'
import { evaluateSpokenWord, speakingErrorText } from '../speech/evaluation'
import { recordSpeakingAnswer, stopSpeakingRecording } from '../speech/recording'
import { questionVoice, SPEECH_FAILED_TEXT } from '../speech/voices'
import type { AnswerSheet } from './answer-sheet'
import { questionText } from './exam-texts'

const SILENCE_TOAST_MS = 1200

/** A new record for each step, so that a late outcome can tell that its attempt is no longer the question's. */
type Attempt = { readonly status: 'recording' | 'evaluating' } | { readonly status: 'failed'; readonly error: string }

export type Speaking = ReturnType<typeof useSpeaking>

export function useSpeaking(sheet: AnswerSheet) {
  const { question, index } = sheet
  const attempts = shallowReactive(new Map<number, Attempt>())
  const level = ref(0)
  const guidesPlaying = ref(0)
  let heldSince: number | undefined

  const result = computed(() => sheet.speakingResults.value[index.value])
  const attempt = computed(() => (result.value ? undefined : attempts.get(index.value)))
  const status = computed(() => (result.value ? 'locked' : (attempt.value?.status ?? 'idle')))
  const guideText = computed(() => questionText(question.value?.stem || question.value?.listenText || '').trim())

  async function playGuide(): Promise<void> {
    guidesPlaying.value++
    if ((await questionVoice.say(guideText.value)) === 'failed') showToast(t(SPEECH_FAILED_TEXT))
    guidesPlaying.value--
  }

  function tryAutoPlayGuide(): void {
    if (question.value && isSpeakingWordRead(question.value) && !result.value) void playGuide()
  }

  function fail(error: string): void {
    attempts.set(index.value, { status: 'failed', error })
    showToast(error)
  }

  function warnOfSilence(): void {
    if (heldSince !== undefined) showToast(t('cefrPage.recordSilent'), { duration: SILENCE_TOAST_MS })
  }

  async function startHold(): Promise<void> {
    const [at, asked] = [index.value, question.value]
    if (!asked || (status.value !== 'idle' && status.value !== 'failed')) return
    // Otherwise the judge would hear the guide too.
    questionVoice.stop()
    const pressedAt = (heldSince = Date.now())
    const needsPermission = !isMicPermissionKnownGranted()
    if (needsPermission) {
      const isGranted = await requestPermission('microphone')
      rememberMicPermission(isGranted)
      if (!isGranted && at === index.value) return fail(speakingErrorText(new Error('MIC_PERMISSION_DENIED')))
      // The phone's question mostly takes the finger away.
      if (heldSince !== pressedAt) return
    }
    level.value = 0
    let mine: Attempt = { status: 'recording' }
    attempts.set(at, mine)
    const isOutdated = () => attempts.get(at) !== mine || sheet.isAnswered(at)
    try {
      const samples = await recordSpeakingAnswer({ onLevel: heard => (level.value = heard), onSilence: warnOfSilence })
      if (isOutdated()) return
      attempts.set(at, (mine = { status: 'evaluating' }))
      const evaluation = await evaluateSpokenWord(asked, samples)
      if (isOutdated()) return
      sheet.applySpeakingResult(at, evaluation)
      showToast(t(evaluation.passed ? 'cefrPage.pronPass' : 'cefrPage.pronRetry'))
    } catch (error) {
      if (isOutdated()) return
      // Whom the phone has asked meanwhile has not let go too soon.
      const isExcused = needsPermission && (error as Error).message === 'RECORD_TOO_SHORT'
      if (at === index.value && !isExcused) fail(speakingErrorText(error))
      else attempts.delete(at)
    }
  }

  function endHold(): void {
    heldSince = undefined
    stopSpeakingRecording()
  }

  /**
   * For a question that is left, and for a call that takes the finger away: half a word would be judged, and that for good.
   * What is already with the judge still counts.
   */
  function dropRecording(): void {
    heldSince = undefined
    stopSpeakingRecording()
    if (status.value === 'recording') attempts.delete(index.value)
  }

  return {
    status,
    result,
    error: computed(() => (attempt.value?.status === 'failed' ? attempt.value.error : '')),
    level,
    guideText,
    isGuidePlaying: computed(() => guidesPlaying.value > 0),
    playGuide,
    tryAutoPlayGuide,
    startHold,
    endHold,
    dropRecording,
    dropAttempts: () => attempts.clear(),
  }
}
