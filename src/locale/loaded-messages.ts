import type { MessageFamily, MessagePair } from './family'

/** The texts that have arrived so far, by their whole key: "settings.title". */
export const loadedMessages = new Map<string, MessagePair>()

/** The build puts a call of this at the top of every file that names a key: see tools/messages-plugin.mjs. */
export function addMessages(family: MessageFamily, path = ''): void {
  for (const [name, entry] of Object.entries(family)) {
    if (isPair(entry)) loadedMessages.set(path + name, entry)
    else addMessages(entry, `${path}${name}.`)
  }
}

function isPair(entry: MessagePair | MessageFamily): entry is MessagePair {
  return Array.isArray(entry)
}
