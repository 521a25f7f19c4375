import { countGalleryImagesWithTag } from '@/model/gallery/gallery-slots'
import { ALBUM_TAG, hasGalleryVideoContent } from '@/model/gallery/gallery-video'
import type { InstitutionRecord } from '@/model/institution/institution'
import type { EditorCore } from '../core/editor-core'
import type { EditorStore } from '../core/editor-store'
import { createPhotoUploads } from './photo-uploads'
import { createPhotos } from './photos'
import { createTags } from './tags'
import { createIntroVideo } from './video/intro-video'

const LEAST_ALBUM_PHOTOS = 3

/** The campus gallery: photos, the tags that sort them, and the album's video. */
export function createGalleryStore(core: EditorCore) {
  const photos = createPhotos(core)
  const tags = createTags(core, photos)
  const video = createIntroVideo(core, photos.canRestore)

  const store = {
    load(content: InstitutionRecord) {
      for (const part of [photos, tags, video]) part.load(content)
    },
    content: () => ({ ...photos.content(), ...tags.content(), ...video.content() }),
    localDrafts: video.localDrafts,
    refusePublish: () => (tags.activeTag.value === ALBUM_TAG ? video.refusePublish() : ''),
    isEmpty: {
      galleryAlbum: () => countGalleryImagesWithTag(photos.slots.value, ALBUM_TAG) < LEAST_ALBUM_PHOTOS,
      galleryVideo: () => !hasGalleryVideoContent(video.state.value),
    },
    dispose: video.dispose,
  } satisfies EditorStore

  return { ...store, photos, uploads: createPhotoUploads(core, photos), tags, video }
}
