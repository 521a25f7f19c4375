/** A listening question plays by itself once, and once more on a tap. */
import { computed, reactive, ref } from 'vue'
import { t } from '@/locale/lookup'
import { listeningTargetText } from '@/model/level-test/question-texts'
import { showToast } from '@/phone/layers/feedback'
import { playListeningPrompt, questionVoice } from '../speech/voices'
import type { AnswerSheet } from './answer-sheet'

export const MAX_PLAYS = 2

export type Listening = ReturnType<typeof useListening>

export function useListening({ question, index, place }: AnswerSheet) {
  const playsByIndex = reactive<Record<number, number>>({})
  /** Questions whose automatic play is over, so that their card takes taps. */
  const ready = reactive(new Set<number>())
  const playingIndex = ref(-1)

  const playsUsed = computed(() => playsByIndex[index.value] ?? 0)
  const isReady = computed(() => ready.has(index.value))
  const isPlaying = computed(() => playingIndex.value === index.value)

  function countPlay(at: number): void {
    playsByIndex[at] = (playsByIndex[at] ?? 0) + 1
  }

  async function play(): Promise<void> {
    const at = index.value
    const text = question.value && listeningTargetText(question.value)
    if (!text) return void ready.add(at)
    playingIndex.value = at
    const outcome = await playListeningPrompt(text, place.value.n)
    if (playingIndex.value === at) playingIndex.value = -1
    if (outcome === 'played') countPlay(at)
    if (outcome === 'failed') showToast(t('cefrPage.audioFail'))
    // A question that was left meanwhile starts by itself again when it is shown next.
    if (at === index.value) ready.add(at)
  }

  function tryAutoPlay(): void {
    if (question.value?.section === 'listening' && !playsUsed.value && !isPlaying.value) void play()
  }

  function replay(): void {
    if (!isReady.value) return
    if (isPlaying.value) {
      countPlay(index.value)
      questionVoice.stop()
    } else if (playsUsed.value >= MAX_PLAYS) showToast(t('cefrPage.listenMax'))
    else void play()
  }

  return { playsUsed, isReady, isPlaying, tryAutoPlay, replay }
}
