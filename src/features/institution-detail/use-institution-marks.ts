/** What the person in front of the open school has noted of it. */
import { onScopeDispose, reactive, watch } from 'vue'
import { appEventBus } from '@/base/event-bus'
import { countEnrollmentCartItems, isProductInEnrollmentCart } from '@/records/enrollment/enrollment-list'
import { institutionToContentRecord } from '@/records/favorites/content-record'
import { isInstitutionFavorited } from '@/records/favorites/content-record-lists'
import { setInstitutionFavorite } from '@/records/favorites/content-records'
import { getCurrentUser } from '@/session/session-store'
import { useInstitutionDetail } from './detail-context'

export function useInstitutionMarks() {
  const { id, inst, isActive } = useInstitutionDetail()
  const marks = reactive(readMarks(id))
  const refresh = () => Object.assign(marks, readMarks(id))

  // Other pages change the lists too, and the next account has lists of its own.
  watch([isActive, getCurrentUser], refresh)
  onScopeDispose(appEventBus.on('enrollment_list_changed', refresh))
  onScopeDispose(appEventBus.on('content_records_changed', list => list === 'fav' && refresh()))

  /** Whoever calls it has made sure that somebody is signed in. */
  function toggleFavorite(): void {
    setInstitutionFavorite(id, !marks.favorited, institutionToContentRecord(inst.value))
  }

  return { marks, toggleFavorite }
}

function readMarks(id: number) {
  return {
    favorited: isInstitutionFavorited(id),
    inCart: isProductInEnrollmentCart('institution', id),
    /** All that is on the wish list. */
    cartCount: countEnrollmentCartItems(),
  }
}
