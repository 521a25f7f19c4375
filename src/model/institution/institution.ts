/** An institution: a language school that families choose in Malaysia. */
import { firstText } from '@/base/fields'
import type { MediaRef, MediaValue } from '@/base/media-ref'
import { formatBusinessHoursText, normalizeBusinessHours, type BusinessHoursSchedule } from '../calendar/business-hours'
import type { EnrollmentCalendar } from '../calendar/special-dates'
import type { ClassSizeRange } from '../classes/class-size'
import { normalizeEnrollmentConfig, type EnrollmentConfig } from '../classes/classes'
import type { TeachingMaterialPayload } from '../faculty/materials'
import type { TeacherProfile } from '../faculty/teachers'
import { normalizeFocusPoint, type FocusPoint } from '../gallery/focus-point'
import {
  gallerySlotsToFocusList,
  gallerySlotsToImageList,
  gallerySlotsToLabelList,
  gallerySlotsToRestoreBackups,
  type GalleryRestoreBackup,
} from '../gallery/gallery-slots'
import type { CustomGalleryTag } from '../gallery/gallery-tags'
import type { GalleryVideo } from '../gallery/gallery-video'
import type { Currency } from '../money'
import type { DiscountTag } from '../tuition/discount-tags'
import type { TuitionDiscount } from '../tuition/discounts'
import type { TuitionPeriodKind } from '../tuition/tuition-periods'
import { weekPricesOf, type TuitionTable, type WeekPriceTable } from '../tuition/tuition-table'
import type { CertTag } from './certificates'
import { resolveCanonicalRegion, type BilingualOption } from './options'

/** What an institution says about itself: the part of its record that every form begins with. */
interface InstitutionContent extends ClassSizeRange {
  category: string
  /** English name, and the Chinese one. */
  name: string
  nameZh: string
  phone: string

  // The card on the home page
  /** The first one is the cover; no more than 2. */
  homeImages: MediaValue[]
  homeCoverFocus: FocusPoint
  /** The Chinese name of a region option. */
  region: string
  address: string
  /** The year of its founding, or a range such as "5-10". */
  operatingYears: string
  homeSlogan: string
  homeSloganEn: string
  /** Keys of slogan tag options. */
  homeSloganTags: string[]
  homeRecommended: boolean
  /** Set by staff, 0 to 5 with one decimal. */
  rating: number
  reviewCount: number
  /** From before there were two counts and classes; saved as 0 and "". */
  classSize: number | string
  classType: string
  /** The classes whose prices the card shows, no more than 2. */
  homeShowcaseClassKeys: string[]
  /** "一周 RM 800": the first week that has a price, for cards of older versions. */
  tuition: string
  certTags: CertTag[]
  /** Certificates of its own to choose from. */
  certTagLibrary: CertTag[]

  // Tuition. Prices are texts with their currency: "RM 800"
  tuitionCurrency: Currency
  /** Which periods of the table are listed. */
  tuitionPriceDisplayMode: TuitionPeriodKind
  tuitionTable: TuitionTable
  extraFeesCurrency: Currency
  /** "0" and "" are no fee. */
  registrationFee: string
  bookFee: string
  internationalFee: string
  /** Prices are shown with the fees added. */
  tuitionIncludeExtraFees: boolean

  // The page of the institution
  intro: string
  introEn: string
  courses: string
  /** No more than 8. */
  introImages: MediaValue[]
  showIntroImages: boolean
  /** The hours in words, which follow the schedule. */
  businessHours: string
  businessHoursSchedule: BusinessHoursSchedule
  enrollmentConfig: EnrollmentConfig
  showTeachers: boolean
  /** No more than 8. */
  teachers: TeacherProfile[]
  reviews: unknown[]

  // The gallery: 48 places, one entry for each in all four lists
  /** "" for an empty place. */
  images: MediaValue[]
  galleryImageFocus: FocusPoint[]
  galleryLabels: string[]
  /** What stood in a place until it was replaced or taken out. */
  galleryRestoreBackups: (GalleryRestoreBackup | null)[]
  galleryTagLibrary: CustomGalleryTag[]
  galleryTagOrder: string[]
  /** The album's video in older records. */
  galleryIntroVideo: GalleryVideo | null
  galleryTagVideos: Record<string, GalleryVideo>
}

/**
 * The record of an institution as the server, drafts and caches hold it: any part of its content, and more. Older
 * versions wrote some fields in other forms, so whoever reads one goes through its normaliser.
 */
export interface InstitutionRecord extends Partial<InstitutionContent> {
  /** Above 0. */
  id?: number

  // What an institution may leave out
  tuitionPerWeek?: string
  /** Prices from before there was a table. */
  tuitionWeekPrices?: WeekPriceTable
  tuitionDiscountGlobal?: TuitionDiscount
  tuitionDiscountTagLibrary?: DiscountTag[]
  tuitionDiscountOfferTagLibrary?: DiscountTag[]
  enrollmentCalendar?: EnrollmentCalendar
  showTeachingMaterials?: boolean
  /** No more than 8. */
  teachingMaterials?: TeachingMaterialPayload[]
  galleryIntroVideoRestoreBackup?: GalleryVideo | null
  /** New photos, a video and pictures of the introduction that lie only on this phone. The server never gets these. */
  galleryUploads?: { url: string; tag: string }[]
  galleryVideoUpload?: object
  introUploads?: string[]

  // What only the server adds
  /** The cover, where it is known apart from the pictures. */
  coverRef?: MediaRef
  regionKey?: string
  regionDisplay?: string
  /** How much it tells about itself, 0 to 1, in a record that leaves most of that out. */
  homeCompleteness?: number
  /** Where some answers have the classes. */
  enrollmentConfigList?: EnrollmentConfig
  /** Small pictures of the gallery in a record that leaves out the large ones. */
  galleryThumbRefs?: MediaRef[]
  hasGalleryIntroVideo?: boolean
  videos?: unknown[]
  /** There are teachers, materials, though this record leaves them out. */
  hasTeachersContent?: boolean
  hasTeachingMaterialsContent?: boolean
  uploadTeachingMaterialToDb?: boolean
  teachingMaterialDbUploadIds?: unknown[]
  institutionCsEnabled?: boolean
  /** When families were last shown something new of it (ISO 8601). */
  updatedAt?: string
  /** Review figures: the rating to show, the plain mean, another name of `reviewCount`. */
  displayRating?: number
  avgRating?: number
  reviewsCount?: number
  /** The note on a content that waits for a review. */
  _auditSubmit?: object
}

export function createEmptyInstitutionContent(): InstitutionContent {
  const businessHoursSchedule = normalizeBusinessHours(null)
  return {
    category: 'english',
    name: '',
    nameZh: '',
    phone: '',
    homeImages: [],
    homeCoverFocus: normalizeFocusPoint(null),
    region: '',
    address: '',
    operatingYears: '',
    homeSlogan: '',
    homeSloganEn: '',
    homeSloganTags: [],
    homeRecommended: false,
    rating: 4.8,
    reviewCount: 0,
    classMinCount: null,
    classMaxCount: null,
    classSize: 0,
    classType: '',
    homeShowcaseClassKeys: [],
    tuition: '',
    certTags: [],
    certTagLibrary: [],
    tuitionCurrency: 'RM',
    tuitionPriceDisplayMode: 'week',
    tuitionTable: weekPricesOf(),
    extraFeesCurrency: 'RM',
    registrationFee: '0',
    bookFee: '0',
    internationalFee: '0',
    tuitionIncludeExtraFees: true,
    intro: '',
    introEn: '',
    courses: '',
    introImages: [],
    showIntroImages: true,
    businessHours: formatBusinessHoursText(businessHoursSchedule, 'zh-Hans'),
    businessHoursSchedule,
    enrollmentConfig: normalizeEnrollmentConfig(null),
    showTeachers: false,
    teachers: [],
    reviews: [],
    images: gallerySlotsToImageList([]),
    galleryImageFocus: gallerySlotsToFocusList([]),
    galleryLabels: gallerySlotsToLabelList([]),
    galleryRestoreBackups: gallerySlotsToRestoreBackups([]),
    galleryTagLibrary: [],
    galleryTagOrder: [],
    galleryIntroVideo: null,
    galleryTagVideos: {},
  }
}

/** The region as option lists name it; "" when the record states none. */
export function resolveInstitutionRegion(
  record: InstitutionRecord,
  regionOptions?: readonly BilingualOption[],
): string {
  const region = firstText(record, 'regionKey', 'region', 'regionDisplay')
  return region && resolveCanonicalRegion(region, regionOptions)
}
