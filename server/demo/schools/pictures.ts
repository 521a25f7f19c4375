/*
 * Turns short names of demo files into media references, and builds the gallery fields of a school
 * from them. The name types are derived from DemoMediaName, so a misspelt picture or clip fails to
 * compile.
 */
import type { MediaRef } from '@/base/media-ref'
import {
  gallerySlotsToFocusList,
  gallerySlotsToImageList,
  gallerySlotsToLabelList,
} from '@/model/gallery/gallery-slots'
import type { GalleryVideo } from '@/model/gallery/gallery-video'
import type { InstitutionRecord } from '@/model/institution/institution'
import { demoMediaRef, type DemoMediaName } from '../media'
import { daysAgo } from './days'

/**
 * The infer step makes Name a type parameter, so the inner condition runs for each member of the
 * union: "scenes/school-rain.svg" becomes "school-rain" in the folder "scenes", and names from
 * other folders drop out.
 */
type NameIn<Folder extends string> = DemoMediaName extends infer Name
  ? Name extends `${Folder}/${infer Rest}.${string}`
    ? Rest
    : never
  : never

export type Scene = NameIn<'scenes'>
export type Paper = NameIn<'papers'>
export type Clip = NameIn<'clips'>
export type Voice = NameIn<'voices'>

/**
 * Scene has lost its extension, so a fixed one is put back here. The cast keeps the compiler from
 * checking it: a scene must be an svg.
 */
export const scene = (name: Scene): MediaRef => demoMediaRef(`scenes/${name}.svg` as DemoMediaName)
export const paper = (name: Paper): MediaRef => demoMediaRef(`papers/${name}.svg` as DemoMediaName)
export const clip = (name: Clip): MediaRef => demoMediaRef(`clips/${name}.mp4` as DemoMediaName)
export const voice = (name: Voice): MediaRef => demoMediaRef(`voices/${name}.m4a` as DemoMediaName)

/** Pictures by tag: `{ 相册: ['school-lake'], 教室: ['lesson-art'] }`. The first ones of the album head the page. */
export function gallery(pictures: Readonly<Record<string, readonly Scene[]>>): InstitutionRecord {
  // Slots keep the order in which tags and names are written, and the three lists below come from
  // the same slots.
  const slots = Object.entries(pictures).flatMap(([tag, names]) => names.map(name => ({ tag, url: scene(name) })))
  return {
    images: gallerySlotsToImageList(slots),
    galleryImageFocus: gallerySlotsToFocusList(slots),
    galleryLabels: gallerySlotsToLabelList(slots),
  }
}

/** Where the server keeps a gallery video once it is ready. */
export const galleryVideoKey = (name: Clip) => `staging/mp4/720p/${name}.mp4`

/**
 * Both times come from daysAgo(60), which counts from the start of the process, so they are equal.
 */
export function galleryVideo(name: Clip, poster: Scene): GalleryVideo {
  return {
    status: 'ready',
    fileBase: name,
    writeRegion: 'intl',
    posterRefCustom: null,
    posterRefAuto: scene(poster),
    videoRef720: { key: galleryVideoKey(name), updatedAt: daysAgo(60) },
    durationSec: 11,
    uploadedAt: daysAgo(60),
  }
}
