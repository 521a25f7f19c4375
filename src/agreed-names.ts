/**
 * Names that the team has agreed on, for what the app calls otherwise or has no use for at present. They are kept for
 * whoever asks for them from outside; nothing in the app imports this file. What it comes to need moves to its own room.
 */
import { toNumber } from '@/base/fields'
import { t, type AppLocale, type MessageKey } from '@/locale/lookup'
import { normalizeEnrollmentCalendar } from '@/model/calendar/special-dates'
import { STUDENT_AGE_OPTIONS } from '@/model/classes/class-students'
import type { ClassTextbook } from '@/model/classes/class-textbook'
import { normalizeAgeValue } from '@/model/classes/class-list'
import { resolveUniversalSchedule } from '@/model/classes/schedules'
import { normalizeTeachingLevel } from '@/model/faculty/material-levels'
import type { TeachingMaterial } from '@/model/faculty/materials'
import type { IntroImageSlot } from '@/model/institution/intro-images'
import { bilingualOptionLabelOrNotSet, type BilingualOption } from '@/model/institution/options'
import { ageFromBirthDate } from '@/model/learners/birth-date'
import { toCefrLevelSlots } from '@/model/level-test/bands'
import { USD_TO_RM_RATE, type Currency } from '@/model/money'
import { BUILTIN_OFFER_TAGS, mergePromoTagLibrary, type DiscountTag } from '@/model/tuition/discount-tags'
import { pickByLocale } from '@/model/text/bilingual'
import { goBack, switchTab, topPage } from '@/phone/pages'
import { storage } from '@/phone/storage/storage'
import { countEnrollmentByStatus } from '@/records/enrollment/enrollment-list'
import { PAGE_TABLE } from '@/routes/page-table'
import { setPendingReopenInstDetail } from '@/shell/links/hand-off'
import { openInstitutionDetail } from '@/shell/links/institution-pages'

// --- second names ------------------------------------------------------------------------------------------------------

export { buildApiUrl as joinApiUrl } from '@/api/base-url'
export { MINI_PROGRAM_ID_SETTING as WX_MINI_PROGRAM_ID } from '@/base/settings'
export {
  uploadFacultyVideo as uploadAdminFacultyVideo,
  uploadFacultyVideo as uploadMerchantFacultyVideo,
} from '@/media/upload/institution-uploads'
export { deskKey as csConversationScopeKey } from '@/model/chat/desk'
export { formatClassSizeText as classSizeLabel } from '@/model/classes/class-size'
export { t as interpolatingTranslate, t as translateMessage } from '@/locale/lookup'
export { normalizeEnrollmentConfig as serializeEnrollmentConfig } from '@/model/classes/classes'
export {
  bilingualOptionKey as bilingualOptionStorageValue,
  resolveBilingualOptionLabel as lookupBilingualOptionLabel,
} from '@/model/institution/options'
export { groupInstitutionChangesByModule as summarizeInstitutionModules } from '@/model/institution/audit/institution-changes'
export { notificationState as getNotificationPermissionState } from '@/phone/device/notifications'
export { fileExists as localFileExists, fileSize as readPreviewFileSizeBytes } from '@/phone/storage/files'
export {
  takePendingChat as takePendingAffiliateCs,
  takePendingChat as takePendingHubCs,
  takePendingChat as takePendingInstitutionCs,
  takePendingChat as takePendingPlatformCs,
} from '@/shell/links/hand-off'
export { normalizeMiniProgramPath as miniProgramSharePath } from '@/shell/share/share-links'

// --- under their own names, for others alone -----------------------------------------------------------------------------

export { getCachedMediaLocalPath } from '@/media/cache/disk-cache'
export { resolveCachedMediaSrc } from '@/media/cache/display'
export { toMediaDisplaySrc } from '@/media/signing/media-urls'
export { buildClassTuitionPeriods } from '@/model/classes/class-prices'
export { buildClassSizeLine, classSizeToPickerIndex } from '@/model/classes/class-size'
export { buildScheduleWeekTable } from '@/model/classes/schedule-table'
export { countryShortNameEn } from '@/model/countries/countries'
export { cefrLevelOrdinal } from '@/model/faculty/material-levels'
export { teachingMaterialImages } from '@/model/faculty/materials'
export { introSlotsToImageList, packIntroImageSlots } from '@/model/institution/intro-images'
export { operatingYearsRangeKey } from '@/model/institution/operating-years'
export { canonicalTuitionPeriodLabel } from '@/model/tuition/tuition-periods'
export { syncContentRecords } from '@/records/favorites/content-record-sync'
export { removeFavorite } from '@/records/favorites/content-records'
export { prepareInstitutionDetailFromList } from '@/records/institutions/detail-preparation'
export { handleMediaListOnShow } from '@/records/list-refresh'
export { applyAffiliateRefFromRaw, consumeAffiliateRef } from '@/shell/promotion/referral'

// --- pages -------------------------------------------------------------------------------------------------------------

export const AUTH_REQUIRED_PAGE_ROUTES: ReadonlySet<string> = new Set(
  PAGE_TABLE.flatMap(page => ('for' in page ? page.path : [])),
)

export function setNavTitleByKey(key: MessageKey): void {
  const page = topPage()
  if (page) page.look.title = () => t(key)
}

// --- schools -----------------------------------------------------------------------------------------------------------

export const defaultCalendarTagLabels = () => normalizeEnrollmentCalendar(null).tagLabels
export const defaultCalendarTagBusinessStatus = () => normalizeEnrollmentCalendar(null).tagBusinessStatus
export const createEmptyEnrollmentCalendar = () => ({ ...normalizeEnrollmentCalendar(null), activeTags: [] })

export const getStudentAgePickerIndex = (age: string) => Math.max(0, STUDENT_AGE_OPTIONS.indexOf(age.trim()))
export const isTextbookAdded = ({ added }: ClassTextbook) => added
export const hasUniversalSchedule = (...config: Parameters<typeof resolveUniversalSchedule>) =>
  resolveUniversalSchedule(...config) !== null

export const teachingMaterialLevelImage = ({ images }: TeachingMaterial, index: number) => images[index] ?? ''
export const deriveTeachingMaterialLevels = ({ levels }: TeachingMaterial) =>
  levels.map(level => normalizeTeachingLevel(level))

export const listFilledIntroImageSlots = (slots: readonly IntroImageSlot[]) =>
  slots
    .map((slot, slotIndex) => ({ slot, slotIndex, url: slot.url }))
    .filter(({ url }) => url)
    .map((filled, orderIndex) => ({ ...filled, orderIndex, orderLabel: `第${orderIndex + 1}张` }))

export const isBilingualOptionEmpty = (option: BilingualOption, locale: AppLocale) =>
  bilingualOptionLabelOrNotSet(option, locale, '') === ''

export const mergeOfferTagLibrary = (library: readonly DiscountTag[]) =>
  mergePromoTagLibrary(library, BUILTIN_OFFER_TAGS)

export function offerTagLabel(tagId: string, locale: AppLocale, library: readonly DiscountTag[] = []): string {
  const tag = mergeOfferTagLibrary(library).find(({ id }) => id === tagId)
  return tag ? pickByLocale(tag.label, tag.labelEn, locale) : ''
}

export function toRinggitAmount(amount: number, currency: Currency, rate = USD_TO_RM_RATE): number {
  if (currency !== 'USD') return amount
  return amount * (Number.isFinite(rate) && rate > 0 ? rate : USD_TO_RM_RATE)
}

// --- services, learners, the wish list ---------------------------------------------------------------------------------

export const agePickerIndexFromAge = (age: unknown) => (normalizeAgeValue(age) ?? 3) - 3

export function ageTextFromBirthDate(value: unknown): string {
  const years = ageFromBirthDate(value)
  return years === null ? '' : `${years}岁`
}

export const CEFR_BUILTIN_LEVEL_SLOTS = toCefrLevelSlots()
export const countEnrollmentCartItems = () => countEnrollmentByStatus().cart

// --- from a chat back to the school that it was opened from ------------------------------------------------------------

interface InstitutionReturn {
  mode: 'page' | 'drawer'
  id: number
}

/** The app leaves no such mark: its chats go back by themselves. */
const CHAT_RETURN = 'pending_institution_cs_return'

export function peekInstitutionCsReturn(): InstitutionReturn | null {
  const mode = storage.get(`${CHAT_RETURN}_mode`)
  const id = toNumber(storage.get(`${CHAT_RETURN}_id`))
  return id && (mode === 'page' || mode === 'drawer') ? { mode, id } : null
}

export function clearInstitutionCsReturn(): void {
  for (const part of ['_mode', '_id']) storage.remove(CHAT_RETURN + part)
}

export function returnToInstitutionDetail(given?: InstitutionReturn): boolean {
  const target = given ?? peekInstitutionCsReturn()
  if (!given) clearInstitutionCsReturn()
  if (!target?.id) return false
  void goBack({
    atFirstPage() {
      if (target.mode === 'page') return openInstitutionDetail(target.id)
      setPendingReopenInstDetail(target.id)
      return switchTab('/pages/index/index')
    },
  })
  return true
}
