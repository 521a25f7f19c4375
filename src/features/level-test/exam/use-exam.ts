/** One test, from loading its paper to handing it in. Leaving the page ends an unfinished one for good. */
import { computed, ref, shallowRef, watch } from 'vue'
import { apiRequest } from '@/api/request'
import { firstText, toList, toRecord, type LooseRecord } from '@/base/fields'
import { writeLogLine } from '@/base/log'
import { decodeQueryValue } from '@/base/query-text'
import { localText, translateMessage } from '@/locale/lookup'
import { normalizeBirthDate } from '@/model/learners/birth-date'
import type { CefrPaper } from '@/model/level-test/paper/assembly'
import { buildAssessmentResult } from '@/model/level-test/results/scoring'
import { showToast, whileLoading } from '@/phone/layers/feedback'
import { goBack, onPageLoad, onPageUnload, preloadPage, replacePage, usePage, usePageTimers } from '@/phone/pages'
import { cefrTimeLimitSec, findCefrBandSlot } from '@/records/level-test/bands'
import { buildCefrPaper } from '@/records/level-test/paper'
import { saveAssessmentResult, storeGuestResult } from '@/records/level-test/result-store'
import { getCefrSessionMode } from '@/records/level-test/session-keys'
import { getUserOwnerKey } from '@/session/session-store'
import type { AnswerSheet } from './answer-sheet'
import { examLoadErrorText } from './exam-texts'
import { runningTest } from './running-test'

const RESULT_PAGE = '/subPkgCefr/cefr-assessment/result'
const DEFAULT_LIMIT_SEC = 1200
const BACK_AFTER_MS = 1200

/** The tone of the comment depends on these. Empty when they can't be read. */
async function loadExamProfileContext(profileId: string) {
  const answer = await apiRequest<LooseRecord>({ path: '/cefr/profiles' }).catch(() => null)
  const profile = toList(answer?.list ?? answer).find(each => firstText(each, 'id') === profileId)
  return { profileType: firstText(profile, 'type'), profileBirthDate: normalizeBirthDate(toRecord(profile).birthDate) }
}

export function useExam(sheet: AnswerSheet) {
  const { query, url, isResumed } = usePage()
  const { every, laterOnTop } = usePageTimers()
  // Some links encode their values twice.
  const asked = (name: string) => decodeQueryValue(query[name] ?? '')
  const ageKey = asked('ageKey')
  const profileId = asked('profileId')
  const sessionMode = getCefrSessionMode()
  const band = findCefrBandSlot(ageKey)
  const owner = getUserOwnerKey()

  const paper = shallowRef<CefrPaper>()
  const elapsedSec = ref(0)
  const isSubmitting = ref(false)
  const timeLimitSec = computed(() => (paper.value ? cefrTimeLimitSec(ageKey) : DEFAULT_LIMIT_SEC))
  const cefrLevel = computed(() => (paper.value ? asked('cefrLevel') || band?.cefr || paper.value.cefr : ''))
  let profile = { profileType: '', profileBirthDate: '' }
  let startedAt = 0
  let stopTimer = () => {}
  let stored: Promise<void> | undefined
  let isGone = false

  async function load(): Promise<void> {
    const kept = isResumed ? runningTest.read(owner) : undefined
    const earlier = kept?.url === url ? kept : undefined
    const built =
      earlier?.paper ??
      (await whileLoading(localText(['题目加载中…', 'Loading…']), () =>
        buildCefrPaper(ageKey, asked('cefrLevel')),
      ).catch(error => void writeLogLine('warn', 'cefr', 'paper failed', error)))
    if (isGone) return
    if (!built?.questions.length) {
      showToast(examLoadErrorText(built), { duration: 2800 })
      laterOnTop(() => void goBack(), BACK_AFTER_MS)
      return
    }
    if (profileId) void loadExamProfileContext(profileId).then(read => (profile = read))
    if (!built.isFullPaper) {
      showToast(translateMessage('cefrPage.bankShort', { n: built.questions.length }), { duration: 2500 })
    }
    startedAt = earlier?.startedAt ?? Date.now()
    paper.value = built
    sheet.begin(built.questions, earlier?.progress)
    // The network may be gone by the end of the test.
    preloadPage(RESULT_PAGE).catch(() => {})
    // By the clock, since a browser holds back the timers of a hidden page.
    const count = () => (elapsedSec.value = Math.max(0, Math.round((Date.now() - startedAt) / 1000)))
    count()
    stopTimer = every(count, 1000)
  }

  watch(sheet.progress, progress => {
    if (paper.value && !stored) runningTest.write({ url, startedAt, paper: paper.value, progress }, owner)
  })

  async function storeResult(): Promise<void> {
    stopTimer()
    runningTest.remove(owner)
    const result = buildAssessmentResult({
      ageKey,
      band,
      timeLimitSec: timeLimitSec.value,
      cefrLevel: cefrLevel.value,
      cefrNote: asked('cefrNote'),
      questions: sheet.questions.value,
      answers: sheet.answers.value,
      speakingResults: sheet.speakingResults.value,
      textAnswers: sheet.textAnswers.value,
      elapsedSec: elapsedSec.value,
      writingRefsShown: !!paper.value?.writingReferences.length,
      sessionMode,
      profileId,
      ...profile,
    })
    if (sessionMode === 'account' && profileId) await saveAssessmentResult(result, profileId)
    else storeGuestResult(result)
  }

  /** When the result page can't be loaded, another tap tries again and stores nothing twice. */
  async function submit(): Promise<void> {
    if (isSubmitting.value) return
    isSubmitting.value = true
    await (stored ??= storeResult())
    if (!isGone) await replacePage(RESULT_PAGE).finally(() => (isSubmitting.value = false))
  }

  onPageLoad(load)
  onPageUnload(() => {
    isGone = true
    runningTest.remove(owner)
  })

  return {
    ageKey,
    paper,
    bandLabel: computed(() => (paper.value ? asked('ageLabel') || band?.hourLabel || ageKey : '')),
    cefrLevel,
    /** Below 0 once the time is over, which ends nothing. */
    remainingSec: computed(() => timeLimitSec.value - elapsedSec.value),
    isSubmitting,
    submit,
  }
}
