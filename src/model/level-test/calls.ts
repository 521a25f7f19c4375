/** What the level test asks for, with an account or without, and what administrators do with its question banks. */
import { call, type NoFields } from '@/base/calls'
import type { CefrBand } from './bands'
import type {
  AdminBankQuestionsAnswer,
  BandListAnswer,
  BankCategoriesAnswer,
  BankQuestionsAnswer,
  BankStatusAnswer,
  BulkApprovalAnswer,
  SavedBandAnswer,
  SeedCheckAnswer,
} from './bank-answers'
import type { BankQuery } from './banks/bank-filter'
import type { CefrBank } from './banks/built-in-banks'
import type { CefrQuestion } from './questions'
import type { EvaluationAnswer, GuestTicketAnswer } from './results/pronunciation'
import type { AssessmentResult, ResultListAnswer, SavedResultAnswer } from './results/result-record'

type Id = number | string

// --- the test ----------------------------------------------------------------------------------------------------------

export const listBands = call<NoFields, BandListAnswer>('GET', '/cefr/bands')

interface BankFields extends Omit<BankQuery, 'pendingOnly' | 'excludePending'> {
  bankKey: string
  // The test writes "true" and "false", the manager of the banks 1 and 0.
  pendingOnly?: boolean | 1
  excludePending?: boolean | 0
}
export const listBankQuestions = call<BankFields, BankQuestionsAnswer>('GET', '/cefr/local-bank/:bankKey/questions')

/** Lets a guest hear and speak. It goes along as the header "X-Cefr-Guest-Ticket". */
export const requestGuestTicket = call<NoFields, GuestTicketAnswer>('POST', '/cefr/guest-ticket')
/** A sound file, in English by default. A player can't send headers, so a guest's ticket stands in the address. */
export const speakText = call<{ text: string; lang?: 'en' | 'zh'; guestTicket?: string }>('GET', '/cefr/tts')
export const evaluateWord = call<{ refText: string; audioBase64: string; audioFormat: 'pcm' }, EvaluationAnswer>(
  'POST',
  '/cefr/speech/evaluate-word',
)

// --- its results -------------------------------------------------------------------------------------------------------

export const saveResult = call<Omit<AssessmentResult, 'profileId'> & { profileId: Id }, SavedResultAnswer>(
  'POST',
  '/cefr/results',
)

/** `brief` leaves out the answers of all but the newest; `id` asks for one alone. */
export interface ResultQuery {
  brief?: 1
  id?: Id
}
export const listResults = call<ResultQuery & { profileId: Id }, ResultListAnswer>(
  'GET',
  '/cefr/profiles/:profileId/results',
)
export const listResultsOf = call<ResultQuery & { uid: Id; profileId: Id }, ResultListAnswer>(
  'GET',
  '/admin/users/:uid/learner-profiles/:profileId/results',
)

// --- bands and question banks, for administrators ------------------------------------------------------------------------

export const listBandsForStaff = call<NoFields, BandListAnswer>('GET', '/admin/cefr/bands')
export const listBankCategories = call<NoFields, BankCategoriesAnswer>('GET', '/admin/cefr/bank-categories')

export type BandSettings = Required<
  Pick<
    CefrBand,
    | ('rangeLabel' | 'cefrDisplay' | 'vocabCap' | 'timeLimitMin' | 'cambridgeExam' | 'adaptScenario')
    | ('linkedBankKey' | 'linkedBankRatio' | 'sectionParams')
  >
>
export const saveBand = call<BandSettings & { ageKey: string; revision?: number }, SavedBandAnswer>(
  'PATCH',
  '/admin/cefr/bands/:ageKey',
)

export const readBankStatus = call<{ bankKey: string }, BankStatusAnswer>(
  'GET',
  '/admin/cefr/local-bank/:bankKey/status',
)
export const listBankQuestionsForStaff = call<BankFields, AdminBankQuestionsAnswer>(
  'GET',
  '/admin/cefr/local-bank/:bankKey/questions',
)

type SeededBank = Pick<
  CefrBank,
  'ageKey' | 'ageLabel' | 'cefr' | 'cefrNote' | 'timeLimitMin' | 'poolCap' | 'bankRevision' | 'questions'
>
/** `bankKey` names the server's copy; the rest is the bank that comes with the app. */
export interface SeedFields extends SeededBank {
  bankKey: string
  forceReplace: boolean
}
export const seedBank = call<SeedFields>('POST', '/admin/cefr/local-bank/:bankKey/seed')
/** Tells what `seedBank` would do to the audit, and changes nothing. */
export const checkSeed = call<SeedFields, SeedCheckAnswer>('POST', '/admin/cefr/local-bank/:bankKey/seed-check')
export const clearBank = call<{ bankKey: string; confirmText: string }>('POST', '/admin/cefr/local-bank/:bankKey/clear')

/** Either the questions themselves or, as `query`, all that a list would show. */
export const approveQuestions = call<
  { bankKey: string; poolIds?: readonly string[]; query?: BankQuery },
  BulkApprovalAnswer
>('POST', '/admin/cefr/local-bank/:bankKey/approve-bulk')

interface QuestionId {
  bankKey: string
  poolId: string
}
const QUESTION = '/admin/cefr/local-bank/:bankKey/questions/:poolId'

export const approveOneQuestion = call<QuestionId>('POST', `${QUESTION}/approve`)
export const sendToCorrection = call<QuestionId>('POST', `${QUESTION}/mark-pending`)
export const restoreQuestion = call<QuestionId>('POST', `${QUESTION}/restore`)

export type QuestionChanges = Partial<
  Pick<
    CefrQuestion,
    | ('stem' | 'options' | 'answer' | 'explain' | 'category' | 'categoryId' | 'subCategory' | 'subCategoryId')
    | ('vocabWord' | 'listenText' | 'imageHint')
  >
>
/** The server keeps every field that is left out. */
export const changeQuestion = call<QuestionChanges & QuestionId>('PUT', QUESTION)
export const deleteQuestion = call<QuestionId>('DELETE', QUESTION)
