/** One test, from loading its paper to handing it in. An unfinished one waits until the same test is opened again. */
import { computed, ref, shallowRef, watch } from 'vue'
import { requestOf } from '@/api/calls'
import { apiRequest } from '@/api/request'
import { firstText, toList, toRecord } from '@/base/fields'
import { writeLogLine } from '@/base/log'
import { decodeQueryValue } from '@/base/query-text'
import { t } from '@/locale/lookup'
import { normalizeBirthDate } from '@/model/learners/birth-date'
import { listProfiles } from '@/model/learners/calls'
import type { CefrPaper } from '@/model/level-test/paper/assembly'
import { buildAssessmentResult } from '@/model/level-test/results/scoring'
import { showDialog, showToast, whileLoading } from '@/phone/layers/feedback'
import {
  goBack,
  onPageLoad,
  onPageUnload,
  pageUrl,
  preloadPage,
  replacePage,
  usePage,
  usePageTimers,
} from '@/phone/pages'
import { cefrTimeLimitSec, findCefrBandSlot } from '@/records/level-test/bands'
import { buildCefrPaper } from '@/records/level-test/paper'
import { saveAssessmentResult, storeGuestResult } from '@/records/level-test/result-store'
import { getCefrSessionMode } from '@/records/level-test/session-keys'
import { ensureLogin } from '@/session/login-redirect'
import { getUserOwnerKey } from '@/session/session-store'
import type { AnswerSheet } from './answer-sheet'
import { examLoadErrorText } from './exam-texts'
import { runningTests, type RunningTest } from './running-test'

const RESULT_PAGE = '/subPkgCefr/cefr-assessment/result'
const DEFAULT_LIMIT_SEC = 1200
const BACK_AFTER_MS = 1200

/** The tone of the comment depends on these. Empty when they can't be read. */
async function loadExamProfileContext(profileId: string) {
  const answer = await apiRequest(requestOf(listProfiles)).catch(() => null)
  const profile = toList(answer?.list ?? answer).find(each => firstText(each, 'id') === profileId)
  return { profileType: firstText(profile, 'type'), profileBirthDate: normalizeBirthDate(toRecord(profile).birthDate) }
}

export function useExam(sheet: AnswerSheet) {
  const { query, isResumed } = usePage()
  const { every, laterOnTop } = usePageTimers()
  // Some links encode their values twice.
  const asked = (name: string) => decodeQueryValue(query[name] ?? '')
  const ageKey = asked('ageKey')
  const profileId = asked('profileId')
  // A learner's test names the learner, whatever another window has chosen meanwhile.
  const sessionMode = profileId ? 'account' : getCefrSessionMode()
  const band = findCefrBandSlot(ageKey)
  const owner = getUserOwnerKey()
  const exam = [ageKey, asked('cefrLevel'), profileId].join(' ')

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

  /** A reload goes on by itself. */
  async function findEarlier(): Promise<RunningTest | undefined> {
    const kept = runningTests.find(exam, owner)
    if (isResumed || !kept) return kept
    const total = kept.progress.answers.length
    const answered = kept.progress.answers.filter(answer => answer >= 0).length
    if (!answered) return undefined
    const goesOn = await showDialog({
      title: t('cefrPage.resumeTitle'),
      text: t('cefrPage.resumeText', { answered, total }),
      confirmText: t('cefrPage.resumeGoOn'),
      cancelText: t('cefrPage.resumeAnew'),
      // An answer by mistake would cost all that was done.
      stays: true,
    })
    return goesOn ? kept : undefined
  }

  async function load(): Promise<void> {
    // A learner's test belongs to an account: a guest's would stand in nobody's history. It goes on after the sign-in.
    if (profileId && !ensureLogin()) return
    const earlier = await findEarlier()
    const built =
      earlier?.paper ??
      (await whileLoading(t('cefrResult.loadingPaper'), () => buildCefrPaper(ageKey, asked('cefrLevel'))).catch(
        error => void writeLogLine('warn', 'cefr', 'paper failed', error),
      ))
    if (isGone) return
    if (!built?.questions.length) {
      showToast(examLoadErrorText(built), { duration: 2800 })
      laterOnTop(() => void goBack(), BACK_AFTER_MS)
      return
    }
    if (profileId) void loadExamProfileContext(profileId).then(read => (profile = read))
    if (!built.isFullPaper) {
      showToast(t('cefrPage.bankShort', { n: built.questions.length }), { duration: 2500 })
    }
    // The time between leaving and coming back doesn't count.
    startedAt = Date.now() - 1000 * (earlier?.elapsedSec ?? 0)
    paper.value = built
    sheet.begin(built.questions, earlier?.progress)
    // The network may be gone by the end of the test.
    preloadPage(RESULT_PAGE).catch(() => {})
    // By the clock, since a browser holds back the timers of a hidden page.
    const count = () => (elapsedSec.value = Math.max(0, Math.round((Date.now() - startedAt) / 1000)))
    count()
    stopTimer = every(count, 1000)
  }

  function keepRunning(): void {
    if (!paper.value || stored) return
    const progress = sheet.progress.value
    runningTests.keep({ exam, elapsedSec: elapsedSec.value, paper: paper.value, progress }, owner)
  }
  watch(sheet.progress, keepRunning)

  async function storeResult(): Promise<void> {
    stopTimer()
    runningTests.drop(exam, owner)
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
    if (profileId) await saveAssessmentResult(result, profileId, owner)
    else storeGuestResult(result)
  }

  /** When the result page can't be loaded, another tap tries again and stores nothing twice. */
  async function submit(): Promise<void> {
    if (isSubmitting.value) return
    isSubmitting.value = true
    await (stored ??= storeResult())
    // A learner's result is shown with the earlier ones, as the history would.
    const resultPage = pageUrl(RESULT_PAGE, { from: profileId && 'history' })
    if (!isGone) await replacePage(resultPage).finally(() => (isSubmitting.value = false))
  }

  onPageLoad(load)
  onPageUnload(() => {
    isGone = true
    keepRunning()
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
