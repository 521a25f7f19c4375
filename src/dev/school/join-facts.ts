import { say } from '../look/words'

/** Facts in one line; empty ones are left out. */
export function joinFacts(...facts: readonly unknown[]): string {
  return facts.filter(Boolean).join(say('·', ' · '))
}
