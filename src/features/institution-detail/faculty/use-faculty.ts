/** The teachers and teaching materials of the open school. Its core record only says that there are some. */
import { computed, shallowRef, watch } from 'vue'
import { writeLogLine } from '@/base/log'
import { getAppLocale } from '@/locale/lookup'
import { invalidateStaleMediaForRecord } from '@/media/cache/prefetch'
import { buildTeachingMaterialsForDisplay } from '@/model/faculty/material-templates'
import {
  hasTeachingMaterialEntries,
  shouldShowTeachingMaterialsSection,
  type TeachingMaterialTemplate,
} from '@/model/faculty/materials'
import { buildTeachersForDisplay } from '@/model/faculty/teacher-views'
import { hasTeacherEntries, shouldShowTeachersSection } from '@/model/faculty/teachers'
import { pickInstitutionReviewStats } from '@/model/reviews/ratings'
import {
  peekInstitutionDetailCache,
  putInstitutionDetailCache,
  type Faculty,
} from '@/records/institutions/detail-cache'
import { fetchPublicInstitution } from '@/records/institutions/institution-calls'
import { fetchTeachingMaterialTemplates } from '@/records/institutions/template-library'
import { useLoader, type LoadState } from '@/ui/use-loader'
import { useInstitutionDetail } from '../detail-context'

/**
 * Both lists come either with the record or from a load of their own, and end up in the same
 * `data`. The load runs when the record merely announces a list, the school is in front and the
 * page has slid in.
 */
export function useFaculty() {
  const { id, inst, isActive, isSettled } = useInstitutionDetail()
  const mayLoad = computed(() => isActive.value && isSettled.value)
  // One missing list is enough: with teachers at hand but materials only announced, this is true
  // and both are fetched together.
  const isOnlyAnnounced = computed(() => {
    const { hasTeachersContent, teachers, hasTeachingMaterialsContent, teachingMaterials } = inst.value
    return (
      (hasTeachersContent === true && !hasTeacherEntries(teachers)) ||
      (hasTeachingMaterialsContent === true && !hasTeachingMaterialEntries(teachingMaterials))
    )
  })
  const showTeachersSection = computed(() =>
    shouldShowTeachersSection(inst.value.showTeachers, inst.value.teachers, inst.value),
  )
  const showTeachingMaterialsSection = computed(() =>
    shouldShowTeachingMaterialsSection(inst.value.showTeachingMaterials, inst.value.teachingMaterials, inst.value),
  )

  async function fetchFaculty(): Promise<Faculty> {
    // Review figures that the record already has go along with the request, and `skipStats` is
    // then true. With null it is false.
    const reviewStats = pickInstitutionReviewStats(inst.value)
    const query = { scope: 'faculty', skipStats: reviewStats !== null, reviewStats }
    const { institution } = await fetchPublicInstitution(id, query)
    // An empty answer must count as a failure, or it would pass for a school with two empty lists.
    if (!institution) throw new Error('institution not found')
    return { teachers: institution.teachers, teachingMaterials: institution.teachingMaterials }
  }

  const { data, hasLoaded, hasFailed, error, refresh } = useLoader(fetchFaculty, {
    isPublic: true,
    cached: () => peekInstitutionDetailCache(id)?.faculty,
    onLoaded(faculty) {
      invalidateStaleMediaForRecord(faculty)
      // Read after the load, because the entry may have changed while it ran. The spread replaces
      // `faculty` and keeps the rest. Without an entry nothing is stored, since these lists alone
      // don't make one.
      const entry = peekInstitutionDetailCache(id)
      if (entry) putInstitutionDetailCache(id, { ...entry, faculty })
    },
  })
  watch(hasFailed, failed => {
    if (failed) writeLogLine('error', 'institution-detail', 'loadInstitutionFaculty failed', { id, error: error.value })
  })

  // A row of the home list brings both lists along. They stay on screen when the core record takes its place.
  watch(
    inst,
    ({ teachers, teachingMaterials }) => {
      if (teachers || teachingMaterials) data.value = { teachers, teachingMaterials }
    },
    { immediate: true },
  )

  // Undefined until the first request, so a record without `updatedAt`, which counts as "", is
  // still loaded once.
  let askedForVersion: string | undefined
  watch(
    [inst, mayLoad],
    ([{ updatedAt = '' }]) => {
      // `inst` is a new object after each change, so without the version check the same record
      // would be loaded again and again. After a failure the same version may be tried again, but
      // not at once: `hasFailed` isn't watched, so it takes a new record or a return to the
      // school.
      if (!mayLoad.value || !isOnlyAnnounced.value || (askedForVersion === updatedAt && !hasFailed.value)) return
      askedForVersion = updatedAt
      void refresh()
    },
    { immediate: true },
  )

  const templates = shallowRef<TeachingMaterialTemplate[]>([])
  // The getter gives a boolean, so new records that leave it unchanged fetch nothing. Templates
  // stay when it turns false.
  watch(
    () => mayLoad.value && showTeachingMaterialsSection.value,
    async isWanted => {
      if (isWanted) templates.value = await fetchTeachingMaterialTemplates()
    },
    { immediate: true },
  )

  return {
    teachers: computed(() => buildTeachersForDisplay(data.value?.teachers, getAppLocale())),
    materials: computed(() => buildTeachingMaterialsForDisplay(data.value?.teachingMaterials, templates.value)),
    showTeachersSection,
    showTeachingMaterialsSection,
    /** The state of the load, for as long as one of the two lists is empty. */
    state: computed((): LoadState => {
      // `hasLoaded` is asked before `hasFailed`, so a failure doesn't hide lists that are already
      // there. A load that hasn't begun yet counts as "loading" too.
      if (!isOnlyAnnounced.value || hasLoaded.value) return 'ready'
      return hasFailed.value ? 'failed' : 'loading'
    }),
    refresh,
  }
}
