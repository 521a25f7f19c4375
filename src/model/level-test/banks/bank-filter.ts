/** A page of a bank's questions. The server and the manager's fallback to a built-in bank use the same rules. */
import { findBankCategoryById, resolveQuestionSubCategoryId, type BankCategory } from '../categories'
import { byPoolSeq, isAuditApproved, isLegacySectionQuestion, poolSeqFromId, type CefrQuestion } from '../questions'

export const BANK_PAGE_SIZE = 30
/** What has to be typed to empty a bank. */
export const CLEAR_BANK_PHRASE = '我确定删除当前题库'

/**
 * A criterion that is left out, empty or 0 doesn't narrow the result, so a form can pass its blank
 * fields as they are.
 */
export interface BankQuery {
  readonly section?: string
  readonly seq?: number
  readonly keyword?: string
  readonly poolId?: string
  readonly offset?: number
  readonly limit?: number
  /**
   * Takes precedence over excludePending: when it is true, the other flag isn't looked at.
   */
  readonly pendingOnly?: boolean
  /** Questions that wait for correction are left out unless this is false. */
  readonly excludePending?: boolean
  readonly auditFilter?: 'all' | 'approved' | 'unaudited'
  readonly category?: string
  readonly categoryId?: string
  readonly subCategoryId?: string
}

/**
 * The fallback label works as a filter value too: asking for the category "未分类" finds the
 * questions without one.
 */
export const categoryTextOf = (question: CefrQuestion) => question.category || '未分类'

/**
 * A stored number wins, even 0; the one in the pool id is read only when seq is null or undefined.
 */
const seqOf = (question: CefrQuestion) => question.seq ?? poolSeqFromId(question.poolId)

function hasAuditState(
  question: CefrQuestion,
  { pendingOnly, excludePending = true, auditFilter = 'all' }: BankQuery,
): boolean {
  // With neither flag given, questions that wait for correction are dropped. With excludePending
  // false both kinds pass.
  if (pendingOnly ? !question.pendingCorrection : excludePending && question.pendingCorrection) return false
  // The two sides are compared as booleans: for "unaudited" the right side is false, so the
  // questions that aren't approved stay.
  return auditFilter === 'all' || isAuditApproved(question) === (auditFilter === 'approved')
}

/**
 * The fields are joined with blanks into one text, so a keyword that contains a blank can also
 * match across the end of one field and the start of the next. Letter case doesn't count.
 */
function mentions(question: CefrQuestion, keyword: string): boolean {
  const { stem, listenText, explain, vocabWord, category, poolId, options } = question
  const text = [stem, listenText, explain, vocabWord, category, poolId, ...options].filter(Boolean).join(' ')
  return text.toLowerCase().includes(keyword.toLowerCase())
}

/**
 * All criteria have to hold at once. Questions of a legacy section are left out whatever the query
 * says.
 */
function matches(question: CefrQuestion, query: BankQuery): boolean {
  const fields = ['section', 'poolId', 'categoryId', 'subCategoryId'] as const
  return (
    !isLegacySectionQuestion(question) &&
    hasAuditState(question, query) &&
    fields.every(field => !query[field] || query[field] === question[field]) &&
    (!query.seq || query.seq === seqOf(question)) &&
    (!query.category || query.category === categoryTextOf(question)) &&
    (!query.keyword || mentions(question, query.keyword))
  )
}

export function filterLocalBankQuestions(
  questions: readonly CefrQuestion[],
  query: BankQuery,
  categories: readonly BankCategory[],
): { list: CefrQuestion[]; total: number } {
  // The filter makes a new array, so sorting it in place leaves the caller's list in its order.
  const found = questions.filter(question => matches(question, query)).sort(byPoolSeq)
  // Regrouping needs a known category and no chosen sub-category; with one chosen, the order by
  // pool number is enough.
  const subs = query.subCategoryId ? undefined : findBankCategoryById(categories, query.categoryId)?.subs
  if (subs) {
    const placeOf = (question: CefrQuestion) => {
      const place = subs.findIndex(sub => sub.id === resolveQuestionSubCategoryId(question, categories))
      // A question whose sub-category isn't in the list goes last: with 3 subs its place is 3,
      // after 0, 1 and 2. The raw -1 would put it first.
      return place < 0 ? subs.length : place
    }
    // The sort is stable, so questions of the same sub-category keep the pool order from above.
    found.sort((a, b) => placeOf(a) - placeOf(b))
  }
  const { offset = 0, limit = BANK_PAGE_SIZE } = query
  // Paging comes after sorting, and the total counts all matches: 45 matches with offset 30 and
  // limit 30 give a list of 15 and a total of 45. Each question is copied, since writing seq into
  // the original would change the bank that it came from.
  const list = found.slice(offset, offset + limit).map(question => ({ ...question, seq: seqOf(question) }))
  return { list, total: found.length }
}
