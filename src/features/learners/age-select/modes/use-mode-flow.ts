import { reactive, ref } from 'vue'
import { t } from '@/locale/lookup'
import type { LearnerProfileForm, ProfileType } from '@/model/learners/profiles'
import { showToast } from '@/phone/layers/feedback'
import { pageUrl, pushPage, useIsOnTop } from '@/phone/pages'
import { saveLearnerProfile } from '@/records/learners/profile-calls'
import { prefetchApprovedPoolIds } from '@/records/level-test/approved-ids'
import { getCefrGuestTicket } from '@/records/level-test/guest-ticket'
import {
  getCefrActiveProfileId,
  isCefrAccountMode,
  isCefrGuestByChoice,
  isCefrPendingExamAfterProfile,
  setCefrGuestByChoice,
  setCefrPendingExamAfterProfile,
} from '@/records/level-test/session-keys'
import { requireLogin } from '@/session/login-redirect'
import type { Dial } from '../dial/use-dial'
import type { TestTaker } from './use-test-taker'

export type ModeFlow = ReturnType<typeof useModeFlow>

interface ProfileForm {
  create(type: ProfileType): void
  close(): void
}

/** The ways from "how do you want to test?" to a guest's test, to a new profile, or to the test of a chosen one. */
export function useModeFlow(taker: TestTaker, dial: Dial, form: () => ProfileForm | null) {
  const isOnTop = useIsOnTop()
  const openSheet = ref<'mode' | 'pick' | 'switch' | null>(null)
  const modeStep = ref<'mode' | 'create-type'>('mode')
  /** The person came to take a test, so a choice leads straight into it. */
  const fromStart = ref(false)
  const pendingExamAfterProfile = ref(false)

  function closeSheet(): void {
    openSheet.value = null
  }

  function setPendingExam(isPending: boolean): void {
    pendingExamAfterProfile.value = isPending
    setCefrPendingExamAfterProfile(isPending)
  }

  const goLogin = (): void => void requireLogin(undefined, '')

  function prefetchQuestions(): void {
    void prefetchApprovedPoolIds(dial.age.key, dial.levelSlot.cefr)
  }

  function navigateToExam(): void {
    // A new profile may have been saved only after the person went on to another page.
    if (!isOnTop()) return
    const query = { ...dial.examQuery(), profileId: isCefrAccountMode() ? getCefrActiveProfileId() : '' }
    void pushPage(pageUrl('/subPkgCefr/cefr-assessment/exam', query))
  }

  function startExam(): void {
    if (taker.activeProfile || isCefrGuestByChoice()) navigateToExam()
    else openModeModal(true)
  }

  function openModeModal(isFromStart: boolean, step: typeof modeStep.value = 'mode'): void {
    fromStart.value = isFromStart
    modeStep.value = step
    openSheet.value = 'mode'
  }

  async function openCreateTypeModal(): Promise<void> {
    if (!taker.isSignedIn) return goLogin()
    await taker.checkLearnerProfiles()
    openModeModal(false, 'create-type')
  }

  async function askForProfile(): Promise<void> {
    if (await taker.checkLearnerProfiles()) openSheet.value = 'pick'
    else openModeModal(fromStart.value, 'create-type')
  }

  /** After a sign-in on the way to a profile's test. True when there was such a way to go on with. */
  function resumePendingExam(): boolean {
    if (!taker.isSignedIn || !isCefrPendingExamAfterProfile()) return false
    setCefrPendingExamAfterProfile(false)
    pendingExamAfterProfile.value = true
    void askForProfile()
    return true
  }

  async function onChooseCreateProfile(): Promise<void> {
    setPendingExam(fromStart.value)
    if (!taker.isSignedIn) {
      closeSheet()
      goLogin()
    } else await askForProfile()
  }

  function onChooseGuestMode(): void {
    closeSheet()
    taker.choose('')
    setCefrGuestByChoice()
    getCefrGuestTicket().catch(() => {})
    if (fromStart.value) navigateToExam()
  }

  function startWithProfile(id: string): void {
    if (!taker.profiles.length) return void openCreateTypeModal()
    if (!id) return showToast(t('cefrPage.toastPickProfile'))
    setPendingExam(false)
    // Turns the dial to this learner's age, unless it was set for them already.
    taker.choose(id)
    closeSheet()
    navigateToExam()
  }

  async function saveProfileForm(filled: LearnerProfileForm, savedId: string): Promise<void> {
    const id = await saveLearnerProfile(filled, savedId)
    if (!id) throw new Error(t('cefrPage.createFail'))
    taker.choose(id)
    await taker.checkLearnerProfiles()
    form()?.close()
    showToast(t('cefrPage.toastProfileCreated'), { icon: 'success' })
    if (!pendingExamAfterProfile.value) return
    setPendingExam(false)
    navigateToExam()
  }

  return reactive({
    openSheet,
    modeStep,
    fromStart,
    pendingExamAfterProfile,
    closeSheet,
    goLogin,
    prefetchQuestions,
    startExam,
    openModeModal,
    openCreateTypeModal,
    resumePendingExam,
    onChooseCreateProfile,
    onChooseGuestMode,
    startWithProfile,
    saveProfileForm,
    openSwitchUserModal: () => void (openSheet.value = 'switch'),
    openCreateProfileFlow(): void {
      setPendingExam(false)
      void openCreateTypeModal()
    },
    openProfileForm(type: ProfileType): void {
      closeSheet()
      form()?.create(type)
    },
    /** "" for a guest, who starts from the dial's first position. */
    switchTo(profileId: string): void {
      taker.choose(profileId)
      if (!profileId) {
        setCefrGuestByChoice()
        dial.initDefaultSelection()
      }
      prefetchQuestions()
      closeSheet()
    },
  })
}
