/** The way that the guide leads through a school: stages, and in each its steps. */
import { t, type MessageKey } from '@/locale/lookup'
import type { EditTab } from '../core/edit-place'

/** The last three open once the first three are complete. */
export const GUIDE_STAGES = [
  { key: 'home', title: 'instEdit.stepGuideStageHome', optional: false },
  { key: 'gallery', title: 'instEdit.stepGuideStageGallery', optional: false },
  { key: 'classes', title: 'instEdit.stepGuideStageClasses', optional: false },
  { key: 'teachers', title: 'instEdit.stepGuideStageTeachers', optional: true },
  { key: 'materials', title: 'instEdit.stepGuideStageMaterials', optional: true },
  { key: 'introImages', title: 'instEdit.stepGuideStageIntroImages', optional: true },
] as const satisfies readonly { key: string; title: MessageKey; optional: boolean }[]

export type GuideStage = (typeof GUIDE_STAGES)[number]['key']

interface GuideStep {
  stage: GuideStage
  /** Where its part of the form stands. */
  tab: EditTab
  title: MessageKey
  required?: boolean
  /** Only shown when `offers` of a store says so. */
  onOffer?: boolean
}

// prettier-ignore
const STEPS = {
  name: { stage: 'home', tab: 'home', title: 'instEdit.stepGuideHomeBasics', required: true },
  cover: { stage: 'home', tab: 'home', title: 'instEdit.coverImage', required: true },
  slogan: { stage: 'home', tab: 'home', title: 'instEdit.sloganLabel', required: true },
  address: { stage: 'home', tab: 'home', title: 'instEdit.address', required: true },
  tags: { stage: 'home', tab: 'home', title: 'instEdit.homeTagsLabel', onOffer: true },

  galleryAlbum: { stage: 'gallery', tab: 'detail', title: 'instEdit.stepGuideGalleryAlbum', required: true },
  galleryVideo: { stage: 'gallery', tab: 'detail', title: 'instEdit.galleryIntroVideo' },
  intro: { stage: 'gallery', tab: 'detail', title: 'instEdit.detailIntro', required: true },
  hours: { stage: 'gallery', tab: 'home', title: 'instEdit.detailBusinessHours', required: true },
  cert: { stage: 'gallery', tab: 'detail', title: 'instEdit.detailCertTags', onOffer: true },

  class: { stage: 'classes', tab: 'home', title: 'instEdit.stepGuideClass', required: true },
  tuition: { stage: 'classes', tab: 'home', title: 'instEdit.stepGuideTuition', required: true },
  showcase: { stage: 'classes', tab: 'home', title: 'instEdit.stepGuideShowcase', required: true },
  students: { stage: 'classes', tab: 'home', title: 'instEdit.stepGuideStudents' },

  teacher: { stage: 'teachers', tab: 'detail', title: 'instEdit.stepGuideTeacher' },
  teacherIntro: { stage: 'teachers', tab: 'detail', title: 'instEdit.stepGuideTeacherIntro' },
  teacherMedia: { stage: 'teachers', tab: 'detail', title: 'instEdit.stepGuideTeacherMedia' },

  material: { stage: 'materials', tab: 'detail', title: 'instEdit.stepGuideMaterial' },
  materialNote: { stage: 'materials', tab: 'detail', title: 'instEdit.stepGuideMaterialNote' },
  materialLevel: { stage: 'materials', tab: 'detail', title: 'instEdit.stepGuideMaterialLevel' },
  materialCover: { stage: 'materials', tab: 'detail', title: 'instEdit.stepGuideMaterialCover' },
  materialCatalog: { stage: 'materials', tab: 'detail', title: 'instEdit.stepGuideMaterialCatalog' },

  introImages: { stage: 'introImages', tab: 'detail', title: 'instEdit.stepGuideIntroImages' },
} satisfies Record<string, GuideStep>

export type GuideField = keyof typeof STEPS

export const GUIDE_STEPS: Readonly<Record<GuideField, GuideStep>> = STEPS

/** The kinds of photos in the step "galleryAlbum". */
export type GallerySubStep = 'album' | 'door' | 'reception' | 'classroom' | 'custom'

/** Some titles are captions of the form too, where they end in a colon. */
export function guideTitleOf(field: GuideField): string {
  return t(GUIDE_STEPS[field].title).replace(/[:：]\s*$/, '')
}

const capitalized = (word: string) => word.charAt(0).toUpperCase() + word.slice(1)

/** One line that says what to do, and a paragraph on where families will see it. */
export function guideTextsOf(field: GuideField, gallerySub: GallerySubStep): { hint: string; detail: string } {
  const names: Partial<Record<GuideField, string>> = {
    name: 'HomeBasics',
    galleryAlbum: `Gallery${capitalized(gallerySub)}`,
  }
  const name = names[field] ?? capitalized(field)
  return {
    hint:
      field === 'cover'
        ? t('instEdit.coverUploadHint', { w: 600, h: 600 })
        : t(`instEdit.stepGuide${name}Hint` as MessageKey),
    detail: t(`instEdit.stepGuide${name}Detail` as MessageKey),
  }
}
