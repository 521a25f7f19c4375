import { isSameValue } from '@/base/changes'
import type { CefrBand } from '@/model/level-test/bands'
import { byPoolSeq, toCefrQuestions, type CefrQuestion } from '@/model/level-test/questions'
import { defineCollection, type Documents } from '../core/documents'
import type { VersionMark } from '../core/versions'

export const Bands = defineCollection<Omit<CefrBand, 'revision'> & { version?: VersionMark }>('cefr_bands')

/** Of a text that staff may enter, which has to be spoken too. */
export const MAX_QUESTION_TEXT = 2000

/** Which revision of the app's built-in bank a copy was made from. */
export const BankRevisions = defineCollection<{ bankKey: string; revision: number }>('cefr_bank_revisions')

/** The app's own questions as they were last taken over. What differs from them in a copy is the administrators' work. */
export const SeededBanks = defineCollection<{ bankKey: string; questions: readonly CefrQuestion[] }>(
  'cefr_seeded_banks',
)

export const BankQuestions = defineCollection<{ bankKey: string; poolId: string; question: CefrQuestion }>(
  'cefr_bank_questions',
  ['bankKey', 'poolId'],
)

/** Each section is numbered from 1 without gaps, while the ids stay as they are. */
export function readBank(db: Documents, bankKey: string): CefrQuestion[] {
  const counts = new Map<string, number>()
  return db
    .collection(BankQuestions)
    .find({ bankKey })
    .map(row => row.question)
    .sort(byPoolSeq)
    .map(question => {
      const seq = (counts.get(question.section) ?? 0) + 1
      counts.set(question.section, seq)
      return { ...question, seq }
    })
}

export function replaceBank(
  db: Documents,
  bankKey: string,
  questions: readonly CefrQuestion[],
  revision?: number,
  seeded = questions,
): void {
  db.transaction(() => {
    db.collection(BankQuestions).delete({ bankKey })
    db.collection(BankRevisions).delete({ bankKey })
    db.collection(SeededBanks).delete({ bankKey })
    db.collection(SeededBanks).insert({ bankKey, questions: seeded })
    for (const question of questions)
      db.collection(BankQuestions).insert({ bankKey, poolId: question.poolId, question })
    if (revision !== undefined) db.collection(BankRevisions).insert({ bankKey, revision })
  })
}

export const approvedNow = () => ({
  auditApproved: true,
  auditPassAt: new Date().toISOString(),
  pendingCorrection: false,
})
export const NOT_AUDITED = { auditApproved: false, auditPassAt: null, pendingCorrection: false }

const contentOf = (question: CefrQuestion) => ({ ...toCefrQuestions([question])[0], ...NOT_AUDITED, seq: undefined })

/**
 * The copy as it follows a newer built-in bank. What that has not changed keeps its audit, its corrections or its deletion;
 * the rest has to be audited again.
 */
export function followBuiltIn(
  db: Documents,
  bankKey: string,
  builtIn: readonly CefrQuestion[],
  revision?: number,
): CefrQuestion[] {
  const rows = db.collection(BankQuestions).find({ bankKey })
  const copy = new Map(rows.map(({ poolId, question }) => [poolId, question]))
  const isSameRevision = db.collection(BankRevisions).first({ bankKey })?.revision === revision
  // Databases of earlier versions don't know what they were filled with.
  const seeded = db.collection(SeededBanks).first({ bankKey })?.questions ?? (isSameRevision ? builtIn : copy.values())
  const before = new Map(copy.size ? Array.from(seeded, question => [question.poolId, contentOf(question)]) : [])
  return builtIn.flatMap(question => {
    if (!isSameValue(before.get(question.poolId), contentOf(question))) return [{ ...question, ...NOT_AUDITED }]
    return copy.get(question.poolId) ?? []
  })
}
