declare global {
  var earlyAnswer: Promise<unknown> | undefined
}

/** What the start page has asked for while the app's code was on its way (tools/first-visit-plugin.mjs). Only once. */
export function takeEarlyAnswer(): Promise<unknown> | undefined {
  const { earlyAnswer } = globalThis
  globalThis.earlyAnswer = undefined
  return earlyAnswer
}
