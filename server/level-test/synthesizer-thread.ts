/** Speech by eSpeak NG, for the thread of `synthesizer.ts`. */
import loadModule from '@echogarden/espeak-ng-emscripten'
import { wavHeader } from '@/base/wav'

/** Phones swallow the first instant of a sound, which may be a good part of "up". */
const SILENCE_BEFORE_SEC = 0.2
const BYTES_PER_SAMPLE = 2

const VOICES = { en: { name: 'en-us', rate: 130 }, zh: { name: 'cmn', rate: 175 } }

type Language = keyof typeof VOICES

const synthesizer = new (await loadModule()).eSpeakNGWorker()

function synthesize(text: string, language: Language) {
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
export function speak(text: string, language: Language): Uint8Array {
  const runs = language === 'zh' ? [text] : text.split(/(\p{Script=Han}+)/u).filter(Boolean)
  const sampleRate = synthesizer.get_samplerate()
  const samples = Buffer.concat([
    Buffer.alloc(Math.round(SILENCE_BEFORE_SEC * sampleRate) * BYTES_PER_SAMPLE),
    ...runs.flatMap(run => synthesize(run, /\p{Script=Han}/u.test(run) ? 'zh' : language).pieces),
  ])
  return Buffer.concat([Buffer.from(wavHeader(samples.length, sampleRate)), samples])
}

/** The sounds of an English word in phonetic signs, without stress marks. */
export function phonemesOf(word: string): string[] {
  const { phonemes } = synthesize(word, 'en')
  return phonemes.map(phoneme => phoneme.replace(/[ˈˌ]/g, '')).filter(Boolean)
}
