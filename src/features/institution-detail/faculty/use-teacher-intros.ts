/*
 * Lets one teacher at a time be marked as playing, by index, whether a voice or a video runs. A
 * tap goes to the voice player or opens the video view, depending on the kind of intro, and a
 * teacher without one gets a toast. Voice addresses can be resolved ahead of the tap.
 */
import { computed, ref } from 'vue'
import type { MediaValue } from '@/base/media-ref'
import { t } from '@/locale/lookup'
import { videoSources } from '@/media/playback/video-sources'
import type { TeacherView } from '@/model/faculty/teacher-views'
import { showToast } from '@/phone/layers/feedback'
import { resolveMediaDisplayUrl } from '@/media/cache/display'
import { resolveInstitutionCover } from '@/model/gallery/cover'
import { useVideoView } from '@/ui/media/use-video-view'
import { useVoicePlayer } from '@/ui/media/use-voice-player'
import { useInstitutionDetail } from '../detail-context'
import { readGallery } from '../gallery/gallery-media'

const MAX_VOICE_SECONDS = 60

/** Plays the voice or the video with which a teacher introduces themselves. */
export function useTeacherIntros() {
  const { inst } = useInstitutionDetail()
  const voices = useVoicePlayer<number>()
  const { playVideo } = useVideoView()
  const videoIdx = ref<number | null>(null)

  /** A second tap ends a voice. */
  async function playIntro({ idx, intro, avatar }: TeacherView): Promise<void> {
    if (!intro.kind) return showToast(t('instDetail.noTeacherIntro'))
    if (intro.kind === 'audio')
      return voices.toggle(idx, () => findVoice(idx, intro.src), { maxSeconds: MAX_VOICE_SECONDS })
    // Set for as long as the video view is awaited, so that the teacher stays marked until it
    // closes.
    videoIdx.value = idx
    const poster = avatar || readGallery(inst.value).intro?.poster || resolveInstitutionCover(inst.value).coverRef
    await playVideo({ sources: videoSources(intro.src), poster, controls: 'bar', atEnd: 'close' })
    videoIdx.value = null
  }

  async function findVoice(idx: number, voice: MediaValue): Promise<string> {
    const source = await resolveMediaDisplayUrl(voice).catch(() => '')
    // Another voice may have been tapped while this address was looked up. Only if this one is
    // still current is the player stopped and the toast shown.
    if (!source && voices.playingId.value === idx) {
      voices.stop()
      showToast(t('instDetail.invalidAudio'))
    }
    return source
  }

  /** So that these voices start without a wait. */
  function prepareVoices(teachers: readonly TeacherView[]): void {
    // Failures are swallowed here, since `findVoice` resolves the address again on a tap and
    // reports it then.
    for (const { intro } of teachers) if (intro.kind === 'audio') resolveMediaDisplayUrl(intro.src).catch(() => {})
  }

  // `??` rather than `||`, because the first teacher may have index 0.
  return { playingIdx: computed(() => videoIdx.value ?? voices.playingId.value), playIntro, prepareVoices }
}
