/** Speech by eSpeak NG. It brings 24 MB of voices, so it is loaded when it is first needed. */
import type { Synthesizer } from '@echogarden/espeak-ng-emscripten'
import { wavHeader } from '@/base/wav'

/** Phones swallow the first instant of a sound, which may be a good part of "up". */
const SILENCE_BEFORE_SEC = 0.2
const BYTES_PER_SAMPLE = 2

const VOICES = { en: { name: 'en-us', rate: 130 }, zh: { name: 'cmn', rate: 175 } }

type Language = keyof typeof VOICES

let loading: Promise<Synthesizer> | undefined

function loadSynthesizer(): Promise<Synthesizer> {
  return (loading ??= import('@echogarden/espeak-ng-emscripten').then(
    async module => new (await module.default()).eSpeakNGWorker(),
  ))
}

function synthesize(synthesizer: Synthesizer, text: string, language: Language) {
  const pieces: Buffer[] = []
  const phonemes: string[] = []
  synthesizer.set_voice(VOICES[language].name)
  synthesizer.set_rate(VOICES[language].rate)
  // It would take these signs for markup, or say "tilde".
  synthesizer.synthesize(text.replace(/[<>&[\]~\p{Cc}]/gu, ' '), (samples, events) => {
    pieces.push(Buffer.from(samples.buffer))
    phonemes.push(...events.filter(event => event.type === 'phoneme').map(event => String(event.id)))
  })
  return { pieces, phonemes }
}

/** A WAV file. Chinese words in an English text are said by the Chinese voice. */
export async function speak(text: string, language: Language): Promise<Buffer> {
  const synthesizer = await loadSynthesizer()
  const runs = language === 'zh' ? [text] : text.split(/(\p{Script=Han}+)/u).filter(Boolean)
  const sampleRate = synthesizer.get_samplerate()
  const samples = Buffer.concat([
    Buffer.alloc(Math.round(SILENCE_BEFORE_SEC * sampleRate) * BYTES_PER_SAMPLE),
    ...runs.flatMap(run => synthesize(synthesizer, run, /\p{Script=Han}/u.test(run) ? 'zh' : language).pieces),
  ])
  return Buffer.concat([Buffer.from(wavHeader(samples.length, sampleRate)), samples])
}

/** The sounds of an English word in phonetic signs, without stress marks. */
export async function phonemesOf(word: string): Promise<string[]> {
  const { phonemes } = synthesize(await loadSynthesizer(), word, 'en')
  return phonemes.map(phoneme => phoneme.replace(/[ˈˌ]/g, '')).filter(Boolean)
}
