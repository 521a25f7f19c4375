/** How a teacher's photo, voices and videos get onto the server. A failure is told, and leaves everything as it was. */
import { coerceMediaValueOrEmpty } from '@/base/media-ref'
import { t } from '@/locale/lookup'
import { invalidateStaleMediaForRecord } from '@/media/cache/prefetch'
import { askingToRetry } from '@/media/upload/ask-to-retry'
import {
  pickFacultyVideo,
  uploadAdminInstitutionAudio,
  uploadFacultyVideo,
  uploadMerchantInstitutionAudio,
} from '@/media/upload/institution-uploads'
import { isMediaPickCancelled, pickAndCropAvatar, rejectMediaPick } from '@/media/upload/pick'
import type { TeacherMediaKind } from '@/model/faculty/teachers'
import { chooseFile } from '@/phone/capture/pickers'
import { showToast } from '@/phone/layers/feedback'
import { uploadFailureText } from '@/ui/editing/pictures/upload-one-by-one'
import { wordsOf } from '@/ui/use-action'
import type { EditorCore } from '../core/editor-core'
import { localDraftOf, SLOT_NUMBERS, withPickedVideo, withUpload, type SlotNumber } from './clip-slots'
import type { TeacherList } from './teacher-list'

const UPLOADING_TEXT = {
  audio: 'instEdit.uploadingTheVoice',
  video: 'instEdit.uploadingTheVideo',
} as const

export function createTeacherUploads(core: EditorCore, list: TeacherList) {
  const { id: institutionId, isAdminMode, fieldDisabled, uploading, whileUploading } = core
  const { teachersList, findTeacher, changeTeacher, changeSlots } = list
  const send = isAdminMode
    ? { audio: uploadAdminInstitutionAudio, video: uploadFacultyVideo }
    : { audio: uploadMerchantInstitutionAudio, video: uploadFacultyVideo }

  /** Null when nothing may be picked now, or nothing was. */
  async function pick<Picked>(choose: () => Promise<Picked>): Promise<Picked | null> {
    if (fieldDisabled.value || uploading.value) return null
    return choose().catch(error => {
      if (!isMediaPickCancelled(error)) showToast(wordsOf(error) || t('instEdit.choosingFailed'))
      return null
    })
  }

  async function pickTeacherAvatar(key: number): Promise<void> {
    const path = await pick(pickAndCropAvatar)
    if (!path) return
    try {
      const upload = () => core.uploadImage(path, { purpose: 'faculty-avatar' })
      const send = () => whileUploading(upload, t('instEdit.uploadingThePhoto'))
      changeTeacher(key, { avatar: await askingToRetry(send) })
      invalidateStaleMediaForRecord(teachersList.value)
      showToast(t('instEdit.photoUploaded'), { icon: 'success' })
    } catch (error) {
      showToast(uploadFailureText(error))
    }
  }

  /** True when the slot has it. */
  async function uploadToSlot(key: number, kind: TeacherMediaKind, slot: SlotNumber, path: string): Promise<boolean> {
    if (!path || fieldDisabled.value) return false
    try {
      const { url } = await whileUploading(() => send[kind](path, { institutionId }), t(UPLOADING_TEXT[kind]))
      changeSlots(key, kind, slots => withUpload(slots, slot, path, coerceMediaValueOrEmpty(url)))
      invalidateStaleMediaForRecord(teachersList.value)
      if (kind === 'video') core.markEdit('edit-anchor-teachers')
      return true
    } catch (error) {
      showToast(uploadFailureText(error), { duration: 3500 })
      return false
    }
  }

  function draftIn(key: number, kind: TeacherMediaKind, slot?: SlotNumber): string {
    const slots = findTeacher(key)?.[kind]
    return slots ? localDraftOf(slots[slot ?? slots.selected]) : ''
  }

  async function uploadTeacherAudioFile(key: number, path: string): Promise<void> {
    const slot = findTeacher(key)?.audio.selected
    if (slot && (await uploadToSlot(key, 'audio', slot, path)))
      showToast(t('instEdit.voiceUploaded'), { icon: 'success' })
  }

  async function finishTeacherVoiceUpload(key: number): Promise<void> {
    const path = draftIn(key, 'audio')
    if (path) await uploadTeacherAudioFile(key, path)
    else showToast(t('instEdit.clipMissing'))
  }

  /** For a phone that can't record. */
  async function pickTeacherAudio(key: number): Promise<void> {
    const file = await pick(() => chooseFile(['mp3', 'm4a', 'aac', 'wav']).catch(error => rejectMediaPick(error)))
    if (file) await uploadTeacherAudioFile(key, file.path)
  }

  async function finishTeacherVideoUpload(key: number): Promise<void> {
    const slot = findTeacher(key)?.video.selected
    if (slot) await uploadToSlot(key, 'video', slot, draftIn(key, 'video'))
  }

  async function pickTeacherIntroVideo(key: number): Promise<void> {
    const video = await pick(() => core.whilePicking(pickFacultyVideo))
    if (!video) return
    changeSlots(key, 'video', slots => withPickedVideo(slots, video))
    await finishTeacherVideoUpload(key)
  }

  /** All voices, then all videos, one after the other. */
  async function uploadPendingDrafts(): Promise<void> {
    for (const kind of ['audio', 'video'] as const)
      for (const { key } of teachersList.value)
        for (const slot of SLOT_NUMBERS) await uploadToSlot(key, kind, slot, draftIn(key, kind, slot))
  }

  return {
    pickTeacherAvatar,
    pickTeacherAudio,
    pickTeacherIntroVideo,
    finishTeacherVoiceUpload,
    finishTeacherVideoUpload,
    uploadPendingDrafts,
  }
}
