import { onScopeDispose, reactive, watch } from 'vue'
import { appEventBus } from '@/base/event-bus'
import { countEnrollmentCartItems, isProductInEnrollmentCart } from '@/records/enrollment/enrollment-list'
import type { ContentType } from '@/records/favorites/content-record'
import { isContentFavorited } from '@/records/favorites/content-record-lists'
import { getCurrentUser } from '@/session/session-store'

/** What the person in front of an open school or service has noted of it. */
export function useRecordMarks(type: ContentType, id: number, isActive: () => boolean) {
  const readMarks = () => ({
    favorited: isContentFavorited(type, id),
    inCart: isProductInEnrollmentCart(type, id),
    /** All that is on the wish list. */
    cartCount: countEnrollmentCartItems(),
  })
  const marks = reactive(readMarks())
  const refresh = () => Object.assign(marks, readMarks())

  // Other pages change the lists too, and the next account has lists of its own.
  watch([isActive, getCurrentUser], refresh)
  onScopeDispose(appEventBus.on('enrollment_list_changed', refresh))
  onScopeDispose(appEventBus.on('content_records_changed', list => list === 'fav' && refresh()))

  return marks
}
