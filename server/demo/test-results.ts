/*
 * Fills the database with finished level tests. For each entry of TESTS it assembles a paper from
 * the built-in bank, makes up answers that hit the wanted share in each section, and lets the
 * scoring code of the model compute the result, so nothing here sets a final score by hand.
 */
import { CEFR_BUILTIN_BAND_SLOTS } from '@/model/level-test/bands'
import { BUILT_IN_BANK_BY_KEY } from '@/model/level-test/banks/built-in-banks'
import { defaultBankCategories } from '@/model/level-test/categories'
import { assembleCefrPaper } from '@/model/level-test/paper/assembly'
import { isSpeakingWordRead, speakingReferenceWord } from '@/model/level-test/question-kinds'
import { isPronunciationPass, type SpokenWordEvaluation } from '@/model/level-test/results/pronunciation'
import { buildAssessmentResult } from '@/model/level-test/results/scoring'
import { sectionParamsForAgeKey } from '@/model/level-test/section-params'
import { CEFR_SECTION_KEYS } from '@/model/level-test/sections'
import { DAY_MS, HOUR_MS } from '../core/limits'
import type { DemoContent } from '../core/services'
import { AssessmentResults } from '../level-test/result-records'
import { demoLearners } from './learners'

/** `right`: of ten each in listening, speaking, reading and writing. */
const TESTS = [
  { learner: demoLearners.daughter, ageKey: '5-6', daysAgo: 112, elapsedSec: 1265, right: [6, 5, 7, 2] },
  { learner: demoLearners.daughter, ageKey: '5-6', daysAgo: 75, elapsedSec: 968, right: [8, 6, 8, 3] },
  { learner: demoLearners.daughter, ageKey: '6-7', daysAgo: 40, elapsedSec: 842, right: [8, 8, 9, 4] },
  { learner: demoLearners.daughter, ageKey: '6-7', daysAgo: 6, elapsedSec: 715, right: [9, 9, 10, 6] },
  { learner: demoLearners.mother, ageKey: '6-7', daysAgo: 39, elapsedSec: 431, right: [10, 9, 10, 9] },
  { learner: demoLearners.otherChild, ageKey: '6-7', daysAgo: 18, elapsedSec: 903, right: [7, 8, 9, 6] },
]

function takeTest({ learner, ageKey, elapsedSec, right }: (typeof TESTS)[number]) {
  // The age key must exist among both the bands and the built-in banks; the exclamation marks
  // silence the compiler, not a failure at run time.
  const band = CEFR_BUILTIN_BAND_SLOTS.find(slot => slot.key === ageKey)!
  const bank = BUILT_IN_BANK_BY_KEY.get(ageKey)!
  const { questions } = assembleCefrPaper({
    own: { questions: bank.questions.map(question => ({ ...question, auditApproved: true })), cap: 0 },
    categories: defaultBankCategories(),
    params: sectionParamsForAgeKey(ageKey, {}),
  })
  const speakingResults: Record<number, SpokenWordEvaluation> = {}
  // Since 7 and 10 share no factor, ten questions in a row give each remainder from 0 to 9 once.
  // With 6 right, indexes 0 to 9 give 0, 7, 4, 1, 8, 5, 2, 9, 6, 3, so 1, 4, 7 and 8 are wrong.
  const answers = questions.map((question, index) => {
    // Spreads the mistakes over the section.
    const isRight = (index * 7) % 10 < right[CEFR_SECTION_KEYS.indexOf(question.section)]!
    if (isSpeakingWordRead(question)) {
      // Adding the index varies the scores: at index 12 it is 84 or 46. Whether the word passes
      // follows from that score, not from isRight.
      const totalScore = (isRight ? 72 : 34) + index
      const scores = { totalScore, accuracyScore: totalScore, passed: isPronunciationPass(totalScore) }
      speakingResults[index] = { ...scores, refText: speakingReferenceWord(question), phones: [], rawXml: '' }
    }
    // A wrong answer must differ from the right one: it is 1 where 0 is right, and otherwise 0.
    return isRight ? question.answer : Number(question.answer === 0)
  })
  return buildAssessmentResult({
    ageKey,
    band,
    timeLimitSec: band.timeLimitMin * 60,
    questions,
    answers,
    speakingResults,
    elapsedSec,
    sessionMode: 'account',
    profileId: String(learner.id),
    profileType: learner.type,
    profileBirthDate: learner.birthDate,
  })
}

const fill: DemoContent = ({ db }) => {
  for (const test of TESTS) {
    // The remainder spreads the tests over the day but stays fixed for each: 1265 seconds give 5
    // hours, so the first test ended 112 days, 5 hours, 21 minutes and 5 seconds ago.
    const finishedAt = Date.now() - test.daysAgo * DAY_MS - (test.elapsedSec % 7) * HOUR_MS - test.elapsedSec * 1000
    const result = { ...takeTest(test), finishedAt }
    db.collection(AssessmentResults).insert({ profileId: test.learner.id, finishedAt, result })
  }
}

export default fill
