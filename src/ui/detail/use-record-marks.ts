import { onScopeDispose, reactive, watch } from 'vue'
import { appEventBus } from '@/base/event-bus'
import type { ContentType } from '@/model/favorites/calls'
import { enrollmentItemRecordKey, enrollmentProductKey } from '@/records/enrollment/enrollment-item'
import { loadEnrollmentItems } from '@/records/enrollment/enrollment-list'
import { isContentFavorited } from '@/records/favorites/content-record-lists'
import { getCurrentUser } from '@/session/session-store'

/** What the person in front of an open school or service has noted of it. */
export function useRecordMarks(type: ContentType, id: number, isActive: () => boolean) {
  const key = enrollmentProductKey(type, id)
  const readMarks = () => {
    const wished = loadEnrollmentItems().filter(({ status }) => status === 'cart')
    const lines = wished.filter(line => enrollmentItemRecordKey(line) === key)
    return {
      favorited: isContentFavorited(type, id),
      inCart: lines.length > 0,
      /** The classes of a school that are on the wish list: there may be one for each child. */
      classesInCart: lines.map(({ classKey }) => classKey),
      /** All that is on the wish list. */
      cartCount: wished.length,
    }
  }
  const marks = reactive(readMarks())
  const refresh = () => Object.assign(marks, readMarks())

  // Other pages change the lists too, and the next account has lists of its own.
  watch([isActive, getCurrentUser], refresh)
  onScopeDispose(appEventBus.on('enrollment_list_changed', refresh))
  onScopeDispose(appEventBus.on('content_records_changed', list => list === 'fav' && refresh()))

  return marks
}
