/** One take at a time, from the tap that starts it until it lies in the teacher's selected slot as a draft. */
import { onScopeDispose, ref, watch } from 'vue'
import { t } from '@/locale/lookup'
import { ensureMicPermission } from '@/media/upload/mic-permission'
import { cancelRecording, RECORD_MAX_MS, startRecording, stopRecording } from '@/media/upload/recorder'
import { canRecord } from '@/phone/capture/media-devices'
import { showToast } from '@/phone/layers/feedback'
import { onPageUnload } from '@/phone/pages'
import { stopPlayback } from '@/ui/media/use-playback-turn'
import { wordsOf } from '@/ui/use-action'
import type { InstitutionEditor } from '../editor-context'
import { withTake } from './clip-slots'

export function useTeacherRecording({ teachers, fieldDisabled, uploading }: InstitutionEditor) {
  /** The key of the teacher who is being recorded. */
  const recordingKey = ref<number | null>(null)
  const teacherRecordingSec = ref(0)
  let counter: ReturnType<typeof setInterval> | undefined
  let isFinishing = false
  let isGone = false

  async function begin(key: number): Promise<void> {
    try {
      await ensureMicPermission()
    } catch (error) {
      return showToast(wordsOf(error) || t('instEdit.microphoneIsNeeded'))
    }
    if (isGone || recordingKey.value !== null) return
    stopPlayback()
    const countSeconds = () => {
      if (recordingKey.value === null) return
      counter = setInterval(() => ++teacherRecordingSec.value >= RECORD_MAX_MS / 1000 && finish(), 1000)
    }
    try {
      // A microphone that can't be opened is told of by the end of the take.
      startRecording().then(countSeconds, finish)
    } catch (error) {
      return showToast(wordsOf(error) || t('instEdit.recordingNotStarted'))
    }
    recordingKey.value = key
    teacherRecordingSec.value = 0
  }

  async function finish(): Promise<void> {
    const key = recordingKey.value
    if (key === null || isFinishing) return
    isFinishing = true
    clearInterval(counter)
    try {
      const { tempFilePath, durationSec } = await stopRecording()
      teachers.changeSlots(key, 'audio', slots => withTake(slots, tempFilePath, durationSec))
      showToast(t('instEdit.clipRecorded'), { duration: 2000 })
    } catch (error) {
      if (wordsOf(error)) showToast(wordsOf(error), { duration: 2800 })
    } finally {
      recordingKey.value = null
      isFinishing = false
    }
  }

  function cancel(): void {
    if (recordingKey.value === null || isFinishing) return
    clearInterval(counter)
    cancelRecording()
    recordingKey.value = null
  }

  async function onTeacherVoiceToggle(key: number): Promise<void> {
    if (fieldDisabled.value || isFinishing) return
    if (recordingKey.value === null) {
      if (uploading.value) return
      return canRecord() ? begin(key) : teachers.pickTeacherAudio(key)
    }
    if (recordingKey.value !== key) return
    if (teacherRecordingSec.value >= 1) return finish()
    showToast(t('instEdit.clipTooShort'))
  }

  const hasNowhereToGo = () =>
    recordingKey.value !== null && (fieldDisabled.value || !teachers.findTeacher(recordingKey.value))
  watch(hasNowhereToGo, lost => lost && cancel(), { flush: 'sync' })
  onPageUnload(cancel)
  // Another tab or step has taken the stop button away. What was said until now is kept.
  onScopeDispose(() => {
    isGone = true
    if (teacherRecordingSec.value >= 1) void finish()
    else cancel()
  })

  return { recordingKey, teacherRecordingSec, onTeacherVoiceToggle }
}
