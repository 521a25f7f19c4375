/**
 * A stand-in for a pronunciation service. It understands nothing: silence fails, and any voice passes, the better the
 * closer its length is to that of the word.
 */
import { clamp, roundHalfUp } from '@/base/numbers'
import { PCM_BYTES_PER_MS, pcmRmsLevel, SILENCE_LEVEL } from '@/model/level-test/results/loudness'
import type { EvaluationAnswer } from '@/model/level-test/results/pronunciation'

const FRAME_MS = 20
/** Less is a click or a bump. */
const SHORTEST_VOICE_MS = 100
const MS_PER_PHONEME = 150
const LEFT_OUT = 16

function voicedMsOf(samples: Uint8Array): number {
  const frameBytes = FRAME_MS * PCM_BYTES_PER_MS
  let ms = 0
  for (let at = 0; at < samples.length; at += frameBytes) {
    if (pcmRmsLevel(samples.subarray(at, at + frameBytes)) >= SILENCE_LEVEL) ms += FRAME_MS
  }
  return ms
}

export function judgePronunciation(phonemes: readonly string[], samples: Uint8Array): EvaluationAnswer {
  const voicedMs = voicedMsOf(samples)
  const isHeard = voicedMs >= SHORTEST_VOICE_MS
  const doublingsOff = Math.abs(Math.log2(voicedMs / (phonemes.length * MS_PER_PHONEME)))
  const score = isHeard ? roundHalfUp(clamp(100 - 12 * doublingsOff, 62, 100), 1) : 0
  const phones = phonemes.map(content => ({ content, dpMessage: isHeard ? 0 : LEFT_OUT, perrMsg: 0 }))
  return { ok: true, totalScore: score, accuracyScore: score, phones, rawXml: '' }
}
