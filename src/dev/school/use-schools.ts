import { computed, ref, shallowRef, watch } from 'vue'
import { latestOnly } from '../../base/latest'
import type { InstitutionRecord } from '../../model/institution'
import { fetchInstitutionAppOptions } from '../../records/app-options'
import { loadHomeInstitutions } from '../../records/home-list'
import {
  fetchAdminInstitutions,
  fetchPublicInstitution,
  type InstitutionAdminItem,
} from '../../records/institution-calls'
import { authApiRequest } from '../../session/auth-request'
import { isStaff } from '../../session/current-role'

/** Goes through the schools that are online; for staff, those that are not come after them. */
export function useSchools() {
  const ids = shallowRef<readonly number[]>([])
  const names = shallowRef<readonly string[]>([])
  const place = ref(0)
  const school = shallowRef<InstitutionRecord | null>(null)
  const latest = latestOnly()
  let onlineCount = 0

  async function load(): Promise<void> {
    const [online, others] = await Promise.all([loadHomeInstitutions(), fetchOthers(), fetchInstitutionAppOptions()])
    onlineCount = online.length
    names.value = [
      ...online.map(row => `${row.id} ${row.nameZh} ${row.name}`),
      ...others.map(({ id, listCard, status }) => `${id} ${listCard?.nameZh} (${status})`),
    ]
    ids.value = [...online, ...others].map(({ id = 0 }) => id)
  }

  watch([ids, place], async () => {
    const id = ids.value[place.value]
    const isCurrent = latest.begin()
    const record = id && (await (place.value < onlineCount ? readOnline(id) : readOther(id)))
    if (isCurrent()) school.value = record || null
  })

  const step = (by: number) => (place.value = (place.value + by + ids.value.length) % ids.value.length)

  return { load, names, place, step, school, name: computed(() => names.value[place.value] ?? '') }
}

async function fetchOthers(): Promise<readonly InstitutionAdminItem[]> {
  if (!isStaff()) return []
  const { list = [] } = await fetchAdminInstitutions({ lite: true })
  return list.filter(({ status }) => status !== 'approved')
}

async function readOnline(id: number) {
  return (await fetchPublicInstitution(id)).institution
}

async function readOther(id: number): Promise<InstitutionRecord> {
  const { item, draft } = await authApiRequest<{ item: InstitutionAdminItem; draft: InstitutionRecord | null }>({
    path: `/admin/institutions/${id}`,
  })
  return { ...(item.pending ?? draft ?? item.published), id }
}
