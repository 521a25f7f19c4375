/** One text in both languages of the app, Chinese first. */
export type MessagePair = readonly [zh: string, en: string]

/** The texts of one family, by key. Only `cefrPage` and `mdacConsent` nest deeper. */
export interface MessageFamily {
  readonly [key: string]: MessagePair | MessageFamily
}
