export const WORD_EMOJIS: ReadonlyMap<string, readonly string[]> = new Map([
  ['cat', ['🐱']],
  ['dog', ['🐶']],
  ['fish', ['🐟']],
])
