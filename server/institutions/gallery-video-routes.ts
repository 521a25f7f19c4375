/*
 * Takes a gallery video in three calls: announcing it creates an upload record, sending adds the
 * file, and confirming turns both into a video. The record shows how far it has come, since its
 * key is null until the file has arrived and its video is null until it is confirmed. Reading and
 * setting a poster look among the confirmed uploads first and then in the content that the caller
 * edits. Owners and staff share the handlers, each under their own paths.
 */
import { randomUUID } from 'node:crypto'
import { statSync } from 'node:fs'
import type { FastifyRequest } from 'fastify'
import type { Sent } from '@/base/calls'
import { mediaRefKey, type MediaRef } from '@/base/media-ref'
import { resolveInstitutionCover } from '@/model/gallery/cover'
import {
  ALBUM_TAG,
  MAX_GALLERY_VIDEO_BYTES,
  MAX_GALLERY_VIDEO_SECONDS,
  pickGalleryTagVideo,
  type GalleryVideo,
} from '@/model/gallery/gallery-video'
import type { GalleryVideoAnswer } from '@/model/institution/audit/editor-answers'
import { editorCalls } from '@/model/institution/calls'
import { readInstitution } from '@/model/institution/read-institution'
import { callerOf, requireUser } from '../core/access'
import { on } from '../core/calls'
import type { Stored } from '../core/documents'
import { number, oneOf, optional, readInput, record, text, wholeNumber } from '../core/input'
import { ApiProblem, forbidden, notFound } from '../core/problem'
import type { Routes } from '../core/services'
import { cleanFile } from '../media/file-kinds'
import { uploadLost } from '../media/video-uploads'
import { editedInstitutionOf, editors, type SchoolRequest } from './editor-access'
import { GalleryVideoUploads, mapGalleryVideos, type GalleryVideoUpload } from './gallery-videos'
import { InstitutionWorkflow } from './institution-workflow'

/** For this long a new video is said to be in the works, as it would be on a server that transcodes. */
const PROCESSING_MS = 4000

const routes: Routes = (app, { db, media }) => {
  const uploads = db.collection(GalleryVideoUploads)
  const workflow = new InstitutionWorkflow(db)
  const { versions } = workflow

  const editedContentOf = (request: SchoolRequest) =>
    readInstitution(versions.editedContent(editedInstitutionOf(request, db), requireUser(request)))

  /** Only the person who began an upload goes on with it. */
  function uploadOf(request: SchoolRequest, fields: Sent<{ uploadId: number | string }>): Stored<GalleryVideoUpload> {
    const { uploadId } = readInput(fields, { uploadId: wholeNumber() })
    const upload = uploads.get(uploadId)
    // For an unknown upload the left side is undefined and matches no school, so upload.uid is not
    // reached. Unknown uploads, those of another school and those of another person all get the
    // same answer.
    const isOwn =
      upload?.institutionId === editedInstitutionOf(request, db).id && upload.uid === requireUser(request).id
    if (!isOwn) throw uploadLost()
    return upload
  }

  /** The video of this name; without a name the latest one. */
  function videoOf(
    request: SchoolRequest,
    fields: Sent<{ fileBase?: string }>,
  ): { video: GalleryVideo | null; uploadId?: number } {
    const { fileBase } = readInput(fields, { fileBase: optional(text({ max: 200 })) })
    const isMeant = (video: GalleryVideo | null) => video !== null && (!fileBase || video.fileBase === fileBase)
    const institutionId = editedInstitutionOf(request, db).id
    // Uploads that are not confirmed have no video and are passed over, so a newly begun one does
    // not hide the last finished one.
    const upload = uploads.find({ institutionId }).findLast(({ video }) => isMeant(video))
    const stored = pickGalleryTagVideo(editedContentOf(request))
    // An upload wins over the edited content, which may not hold the video yet. A missing uploadId
    // tells setPoster that there is no record to update.
    return upload ? { video: upload.video, uploadId: upload.id } : { video: isMeant(stored) ? stored : null }
  }

  function answerWith(video: GalleryVideo | null): GalleryVideoAnswer {
    // Only the answer is changed; the stored video stays 'ready'. With uploadedAt 10000, a request
    // at 13999 gets 'processing' and one at 14000 gets the video as stored. A missing time counts
    // as 0 and so as long past.
    if (!video || Date.now() - (video.uploadedAt ?? 0) >= PROCESSING_MS) return { galleryIntroVideo: video }
    return { galleryIntroVideo: { ...video, status: 'processing', videoRef720: null } }
  }

  function ownPictureIn(request: FastifyRequest, picture: unknown): MediaRef {
    // The key must lie below "institutions/" and be an upload of this caller, or content could
    // point at other people's files. The time comes from the media store and not from the body.
    const key = mediaRefKey(picture)
    if (!key.startsWith('institutions/') || !media.isUploadOf(requireUser(request).id, key)) throw forbidden()
    return { key, updatedAt: media.updatedAt(key) }
  }

  for (const side of ['admin', 'merchant'] as const) {
    const { announceVideo, sendVideo, confirmVideo, readVideo, setPoster } = editorCalls(side)
    const config = { access: side === 'admin' ? editors : undefined }

    on(app, announceVideo, { config }, async request => {
      const own = { institutionId: editedInstitutionOf(request, db).id, uid: requireUser(request).id }
      const { fileSize, writeRegion } = readInput(request.body, {
        fileSize: wholeNumber({ min: 1 }),
        writeRegion: oneOf(['cn', 'intl']),
      })
      // Refused before the loop below, so a file that is too large does not cost the editor an
      // earlier unfinished upload.
      if (fileSize > MAX_GALLERY_VIDEO_BYTES) {
        throw new ApiProblem(413, 'VIDEO_TOO_LARGE', ['视频不能超过 500MB', 'Videos can have up to 500MB'])
      }
      // An editor uploads one video at a time, so what it has left unfinished is given up.
      for (const { id, key } of uploads.find(own).filter(({ video }) => !video)) {
        // Unfinished includes a file that arrived but was not confirmed, so the file goes along
        // with its record.
        if (key) media.delete(key)
        uploads.delete({ id })
      }
      const upload = { ...own, fileBase: randomUUID(), fileSize, writeRegion, key: null, video: null }
      return { uploadId: uploads.insert(upload).id }
    })

    on(app, sendVideo, { config }, async (request, reply) => {
      // Called only for its check: a caller without access is turned away before the file is
      // received. The upload itself can't be checked yet, because its id comes with the form.
      editedInstitutionOf(request, db)
      const { path, fields } = await media.receive(request, reply, { maxBytes: MAX_GALLERY_VIDEO_BYTES })
      const extension = await cleanFile(path, 'video', callerOf(request))
      const { id, uid, fileBase, fileSize, key: arrived } = uploadOf(request, fields)
      // An upload takes one file, of exactly the announced size. A second file and a partial one
      // are both refused.
      if (arrived || statSync(path).size !== fileSize) throw uploadLost()
      const key = `staging/mp4/720p/${fileBase}${extension}`
      // The file is in its place before the record names its key, so confirming does not find a
      // key without a file.
      media.take(key, path, uid)
      uploads.update(id, upload => (upload.key = key))
      return { ok: true }
    })

    on(app, confirmVideo, { config }, async request => {
      const { id, key, fileBase, writeRegion, video: confirmed } = uploadOf(request, request.body)
      const { durationSec, posterRefAuto } = readInput(request.body, {
        durationSec: optional(number({ min: 0 })),
        posterRefAuto: optional(record()),
      })
      if (!key) throw uploadLost()
      // Compared before the fraction is cut off: 300.5 seconds is too long, although it would be
      // stored as 300.
      if ((durationSec ?? 0) > MAX_GALLERY_VIDEO_SECONDS) {
        throw new ApiProblem(400, 'VIDEO_TOO_LONG', ['视频时长不能超过 5 分钟', 'Videos can be up to 5 minutes long'])
      }
      // Confirming again returns the video from the first time. Its uploadedAt stays, so the time
      // in the works does not start anew, and a different duration or poster is ignored.
      const video: GalleryVideo = confirmed ?? {
        status: 'ready',
        fileBase,
        writeRegion,
        posterRefCustom: null,
        posterRefAuto: posterRefAuto
          ? ownPictureIn(request, posterRefAuto)
          : resolveInstitutionCover(editedContentOf(request)).coverRef,
        videoRef720: { key, updatedAt: media.updatedAt(key) },
        durationSec: Math.trunc(durationSec ?? 0),
        uploadedAt: Date.now(),
        tag: ALBUM_TAG,
      }
      uploads.update(id, upload => (upload.video = video))
      return answerWith(video)
    })

    on(app, readVideo, { config }, async request => answerWith(videoOf(request, request.query).video))

    /** Like every edit, it reaches families only when the school is published. */
    on(app, setPoster, { config }, async request => {
      const { video: before, uploadId } = videoOf(request, request.body)
      if (!before) throw notFound()
      const { posterRef } = readInput(request.body, { posterRef: record() })
      const video = { ...before, posterRefCustom: ownPictureIn(request, posterRef) }
      // Both places have to change. The upload is what later reads find first, so with only the
      // content changed the old poster would come back.
      if (uploadId) uploads.update(uploadId, upload => (upload.video = video))
      // Matched by fileBase, because the content can hold the same video in several places. Other
      // videos stay as they are.
      const content = mapGalleryVideos(editedContentOf(request), each =>
        each.fileBase === video.fileBase ? video : each,
      )
      workflow.saveDraft(editedInstitutionOf(request, db), content, requireUser(request), true)
      return answerWith(video)
    })
  }
}

export default routes
