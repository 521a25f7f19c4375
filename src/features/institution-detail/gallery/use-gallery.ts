/** The gallery of the open school: what it holds, whether its viewer is open, and its videos. */
import { computed, ref, watch } from 'vue'
import { mediaRefKey } from '@/base/media-ref'
import { t } from '@/locale/lookup'
import { resolveMediaDisplayUrl } from '@/media/cache/display'
import { prefetchGallerySignedUrls } from '@/media/cache/prefetch'
import { videoSources } from '@/media/playback/video-sources'
import { useVideoView } from '@/ui/media/use-video-view'
import { useInstitutionDetail } from '../detail-context'
import { readGallery, type GalleryViewerVideoItem } from './gallery-media'

export type GalleryTab = 'video' | 'album'

export function useGallery() {
  const { inst, isActive, isSettled } = useInstitutionDetail()
  const gallery = computed(() => readGallery(inst.value))
  /** The tab on which the viewer is open. */
  const viewerTab = ref<GalleryTab | null>(null)
  const { playVideo } = useVideoView()
  /** Where the intro video was left. */
  let introSeconds = 0

  watch(isActive, () => {
    viewerTab.value = null
    introSeconds = 0
  })

  /** Leaving a video leaves the viewer too. When the video can't be found, the viewer offers the others. */
  async function play({ tag, poster, videoRef }: GalleryViewerVideoItem, startAt = 0): Promise<void> {
    const { ending, seconds } = await playVideo({
      sources: videoRef ? videoSources(videoRef, gallery.value.readRegion) : [],
      poster: poster ?? gallery.value.intro?.poster,
      startAt,
      atEnd: 'loop',
      failureText: t('instDetail.galleryVideoLoadFailed'),
      staysOnFailure: true,
    })
    if (ending === 'interrupted') return
    if (tag === gallery.value.intro?.tag) introSeconds = seconds
    viewerTab.value = ending === 'failed' ? 'video' : null
  }

  /** Signs all pictures at once, and copies the intro video to the phone, so that a tap finds them ready. */
  function warmUp(): void {
    const { intro, videos, photos, readRegion } = gallery.value
    void Promise.allSettled([
      prefetchGallerySignedUrls(photos),
      ...videos.map(({ poster }) => resolveMediaDisplayUrl(poster, { variant: 'gallery', readRegion })),
      intro?.videoRef && resolveMediaDisplayUrl(intro.videoRef, { readRegion }),
    ])
  }
  watch(
    () => {
      const { photos, videos } = gallery.value
      const media = [...photos.map(({ url }) => url), ...videos.map(({ videoRef }) => videoRef)]
      return isActive.value && isSettled.value && media.map(mediaRefKey).join()
    },
    keys => keys && warmUp(),
    { immediate: true },
  )

  return { gallery, viewerTab, play, playIntro: (intro: GalleryViewerVideoItem) => play(intro, introSeconds) }
}
