/**
 * What this server adds to the contract that every server of the app keeps. README.md says what each is good for.
 *
 * The app makes good use of it and never needs it: some journeys run a second time against a server that lacks all of
 * this. Whoever adds a parameter or a field to a call names it here.
 */
interface Addition {
  /** The paths of the calls that have it. */
  readonly at: RegExp
  readonly parameters?: readonly string[]
  /** Of requests and answers, at any depth. */
  readonly fields?: readonly string[]
}

export const additions: readonly Addition[] = [
  { at: /^\/cs\//, parameters: ['utcOffset'], fields: ['clientMsgId', 'hasNewer', 'subject'] },
  { at: /^\/cs\/(?!conversations\/threads)/, fields: ['kind'] },
  { at: /^\/cs\/conversations\/\d+\/messages$/, fields: ['conversation'] },
  { at: /^\/user\/notifications\/summary/, fields: ['messageId', 'unread'] },
  { at: /^\/user\/notifications\/system-messages$/, fields: ['unread'] },
  {
    at: /^\/institutions\/public/,
    parameters: ['cards', 'known', 'top'],
    fields: ['firstCover', 'homeCompleteness', 'isBrief', 'isUnchanged', 'revision'],
  },
  {
    at: /^\/user\/enrollment-orders\//,
    fields: [
      'classNames',
      'classTerm',
      'endedIds',
      'feesText',
      'formerOrderId',
      'now',
      'prices',
      'refused',
      'replacedIds',
    ],
  },
  { at: /^\/user\/pending-reviews/, fields: ['isOffline'] },
  { at: /^\/user\/affiliate\//, fields: ['otherAvailable', 'otherPending'] },
  { at: /^\/auth\/sms\/login/, fields: ['passwordRemoved'] },
  { at: /^\/auth\/account-lookup/, fields: ['uid'] },
  { at: /^\/(app\/config|admin\/system-settings)/, fields: ['levelTestOpen'] },
  { at: /^\/.+\/results$/, parameters: ['brief', 'id'] },
  { at: /^\/user\/travel-packing$/, fields: ['before'] },

  // Several people on one record.
  { at: /^\/(admin|merchant)\/(?!.*local-bank)/, fields: ['revision'] },
  { at: /^\/(admin|merchant)\/institutions\//, fields: ['isOwnSubmission'] },
  { at: /^\/admin\/teaching-material-templates\/reviews/, fields: ['published'] },
  { at: /^\/admin\/id-card-appeals/, fields: ['holder', 'seenHolder'] },
  { at: /^\/merchant\/institutions\/.+\/reply$/, fields: ['newest', 'seenReply'] },
  {
    at: /^\/admin\//,
    fields: [
      'newest',
      'seenNickName',
      'seenPhone',
      'seenPrice',
      'seenReply',
      'seenReview',
      'seenSubmission',
      'seenText',
    ],
  },

  // Lists of staff.
  { at: /^\/admin\/enrollment-orders/, fields: ['isPaymentConfirmed'] },
  { at: /^\/admin\/affiliate-commissions/, fields: ['agentNickName'] },
  { at: /^\/admin\/users/, parameters: ['role'], fields: ['roleCounts'] },
  { at: /^\/admin\/institution-user-reviews/, parameters: ['offset'], fields: ['offset'] },
  {
    at: /^\/admin\/hub\//,
    fields: ['reject_reason', 'rejected_content', 'review_figures', 'submitted_at'],
  },
]

/** Calls that other servers don't answer at all. */
export const addedPaths: readonly RegExp[] = [
  /^\/admin\/hub\/items\/[^/]+\/rejected$/,
  /^\/admin\/cefr\/local-bank\/[^/]+\/seed-check$/,
]
