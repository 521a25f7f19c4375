import type { CefrBand } from '@/model/level-test/bands'
import { byPoolSeq, type CefrQuestion } from '@/model/level-test/questions'
import { defineCollection, type Documents } from '../core/documents'

export const Bands = defineCollection<CefrBand>('cefr_bands')

/** Which revision of the app's built-in bank a copy was made from. */
export const BankRevisions = defineCollection<{ bankKey: string; revision: number }>('cefr_bank_revisions')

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
): void {
  db.transaction(() => {
    db.collection(BankQuestions).delete({ bankKey })
    db.collection(BankRevisions).delete({ bankKey })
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
