declare module '@echogarden/espeak-ng-emscripten' {
  export interface Synthesizer {
    set_voice(name: string): number
    /** Words a minute. */
    set_rate(rate: number): number
    get_samplerate(): number
    /** Has called `onPiece` with all of the speech when it returns. */
    synthesize(
      ssml: string,
      onPiece: (samples: Int16Array, events: readonly { type: string; id?: string | number }[]) => void,
    ): void
  }

  export default function load(): Promise<{ eSpeakNGWorker: new () => Synthesizer }>
}
