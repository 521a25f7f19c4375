/** The questions of the running test, what has been answered, and which one is shown. */
import { computed, ref, shallowRef } from 'vue'
import type { CefrPaperQuestion } from '@/model/level-test/paper/assembly'
import { isSpeakingWordRead, isTypedWord, speakingReferenceWord } from '@/model/level-test/question-kinds'
import type { SpokenWordEvaluation } from '@/model/level-test/results/pronunciation'
import { CEFR_SECTIONS, type CefrSectionKey } from '@/model/level-test/sections'

export interface SectionProgress {
  readonly key: CefrSectionKey
  readonly answered: number
  /** 10 for a section without questions, which therefore is never done. */
  readonly total: number
  readonly isDone: boolean
  /** A section before it is not done. */
  readonly isLocked: boolean
  /** The first one that is not done. */
  readonly isActive: boolean
  readonly isCurrent: boolean
}

export interface SheetProgress {
  readonly answers: readonly number[]
  readonly textAnswers: Readonly<Record<number, string>>
  readonly speakingResults: Readonly<Record<number, SpokenWordEvaluation>>
  readonly index: number
}

export type AnswerSheet = ReturnType<typeof createAnswerSheet>

export function createAnswerSheet() {
  const questions = shallowRef<readonly CefrPaperQuestion[]>([])
  const answers = ref<number[]>([])
  const textAnswers = ref<Record<number, string>>({})
  /** By question. Once the judge has spoken, the question can't be answered again. */
  const speakingResults = shallowRef<Readonly<Record<number, SpokenWordEvaluation>>>({})
  const index = ref(0)
  const question = computed(() => questions.value[index.value])

  const isAnswered = (at: number) => (answers.value[at] ?? 0) >= 0
  const indexesOf = (section?: string) => questions.value.flatMap((each, at) => (each.section === section ? [at] : []))
  const openIndexes = computed(() => [...answers.value.keys()].filter(at => !isAnswered(at)))

  const sections = computed(() => {
    let isLocked = false
    return CEFR_SECTIONS.map(({ key, count }): SectionProgress => {
      const indexes = indexesOf(key)
      const answered = indexes.filter(isAnswered).length
      const total = indexes.length || count
      const isDone = answered >= total
      const isCurrent = key === (question.value?.section ?? 'listening')
      const progress = { key, answered, total, isDone, isLocked, isActive: !isLocked && !isDone, isCurrent }
      isLocked ||= !isDone
      return progress
    })
  })

  /** With `earlier` the test goes on from there. */
  function begin(paper: readonly CefrPaperQuestion[], earlier?: SheetProgress): void {
    answers.value = [...(earlier?.answers ?? paper.map(() => -1))]
    textAnswers.value = { ...earlier?.textAnswers }
    speakingResults.value = { ...earlier?.speakingResults }
    index.value = earlier?.index ?? 0
    questions.value = paper
  }

  function choose(option: number): void {
    answers.value[index.value] = option
  }

  function typeWord(word: string): void {
    textAnswers.value[index.value] = word
    answers.value[index.value] = word.trim() ? 0 : -1
  }

  function applySpeakingResult(at: number, evaluation: SpokenWordEvaluation): void {
    speakingResults.value = { ...speakingResults.value, [at]: evaluation }
    answers.value[at] = evaluation.passed ? 0 : 1
  }

  /** A skipped question counts as answered, and wrongly, with no option chosen. One that has an answer keeps it. */
  function applySkipAtIndex(at: number): void {
    const skipped = questions.value[at]
    if (!skipped || isAnswered(at)) return
    if (isSpeakingWordRead(skipped)) {
      const refText = speakingReferenceWord(skipped)
      applySpeakingResult(at, { refText, totalScore: 0, accuracyScore: 0, phones: [], rawXml: '', passed: false })
    } else if (isTypedWord(skipped)) {
      textAnswers.value[at] = ''
      answers.value[at] = 0
    } else {
      answers.value[at] = skipped.options.length
    }
  }

  return {
    questions,
    answers,
    textAnswers,
    speakingResults,
    index,
    question,
    sections,
    openIndexes,
    progress: computed((): SheetProgress => ({
      answers: [...answers.value],
      textAnswers: { ...textAnswers.value },
      speakingResults: speakingResults.value,
      index: index.value,
    })),
    allAnswered: computed(() => questions.value.length > 0 && openIndexes.value.length === 0),
    /** The number of the shown question within its section, from 1. */
    place: computed(() => {
      const indexes = indexesOf(question.value?.section)
      return { n: indexes.indexOf(index.value) + 1, total: indexes.length }
    }),
    isAnswered,
    indexesOf,
    begin,
    choose,
    typeWord,
    applySpeakingResult,
    applySkipAtIndex,
  }
}
