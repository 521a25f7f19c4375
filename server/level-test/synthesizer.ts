import { Background } from '../core/background'

/** Speaks in a thread of its own: a long text takes a second. */
export const synthesizer = new Background<typeof import('./synthesizer-thread')>(
  new URL('./synthesizer-thread.ts', import.meta.url),
)
