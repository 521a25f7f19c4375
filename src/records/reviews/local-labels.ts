/** Names and covers of schools and services from what this phone keeps anyway, for lists that must stand without network. */
import { firstText, toRecord } from '@/base/fields'
import { normalizeMediaValue, type MediaValue } from '@/base/media-ref'
import { resolveInstitutionCover, resolveInstitutionCoverRef } from '@/model/gallery/cover'
import type { InstitutionRecord } from '@/model/institution/institution'
import type { ReviewScope } from '@/model/reviews/review-form'
import { loadEnrollmentItems } from '../enrollment/enrollment-list'
import type { KeptCardFields } from '../favorites/content-record'
import { loadBrowseHistory, loadFavorites } from '../favorites/content-record-lists'
import { getInstitutionDetailCache } from '../institutions/detail-cache'
import { findHomeInstitution } from '../institutions/home-list'
import type { ReviewTargetLabel } from './review-drafts'

/** What earlier versions stored for a school without a name. */
const NO_NAME = '语言机构'

/**
 * The values are normalized before the first usable one is chosen, so an entry that comes to
 * nothing doesn't hide a later one.
 */
export function pickRecordCover({ cover, coverRef, card }: KeptCardFields): MediaValue {
  return [cover, coverRef, card?.coverRef, toRecord(card).cover].map(normalizeMediaValue).find(Boolean) ?? ''
}

/**
 * Enrollments come first, then favorites, then the browse history. The scope is compared as well
 * as the id, because a service and a school can have the same number.
 */
function findLocalRecord(scope: ReviewScope, id: number): KeptCardFields | undefined {
  return (
    loadEnrollmentItems().find(item => item.type === scope && Number(item.productId) === id) ??
    [...loadFavorites(), ...loadBrowseHistory()].find(record => record.type === scope && Number(record.id) === id)
  )
}

function coverOfSchool(school: InstitutionRecord | undefined): MediaValue {
  const { coverRef, rawImg } = resolveInstitutionCover(school)
  return resolveInstitutionCoverRef(school) ?? coverRef ?? rawImg
}

/**
 * With `||` rather than `??`, an empty cover from the detail cache still lets the home list
 * answer.
 */
function cachedSchoolCover(id: number): MediaValue {
  return coverOfSchool(getInstitutionDetailCache(id)?.inst) || coverOfSchool(findHomeInstitution(id))
}

/** Fills in what the label lacks. The name stays "" when nothing knows one. */
export function completeLabel(scope: ReviewScope, id: number, label: ReviewTargetLabel): ReviewTargetLabel {
  const name = label.institutionName === NO_NAME ? '' : label.institutionName
  // The kept lists are searched only when the name or the cover is missing. What the label already
  // has wins over the record, and the school caches are asked for a cover last, never for a
  // service.
  const record = name && label.cover ? undefined : findLocalRecord(scope, id)
  return {
    institutionName: name || firstText(record, 'title', 'nameZh', 'name'),
    cover: label.cover || (record && pickRecordCover(record)) || (scope === 'hub' ? '' : cachedSchoolCover(id)),
  }
}
