/*
 * Keeps a list of named entries, a place in it and the school read for that place. `load` fills
 * the list; after that, a change of list or place starts the read of one full record, which lands
 * in `school`. An entry carries its own `read`, so the watcher needn't know whether the public or
 * the staff call serves it.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { latestOnly } from '@/base/latest'
import type { InstitutionRecord } from '@/model/institution/institution'
import { fetchInstitutionAppOptions } from '@/records/institutions/app-options'
import { loadHomeInstitutions } from '@/records/institutions/home-list'
import {
  fetchAdminInstitutions,
  fetchPublicInstitution,
  type InstitutionAdminItem,
} from '@/records/institutions/institution-calls'
import { authApiRequest } from '@/session/auth-request'
import { isStaff } from '@/session/current-role'

interface Entry {
  name: string
  read: () => Promise<InstitutionRecord | undefined>
}

/** Goes through the schools that are online; for staff, those that are not come after them. */
export function useSchools() {
  const entries = shallowRef<readonly Entry[]>([])
  const place = ref(0)
  const school = shallowRef<InstitutionRecord>()
  const latest = latestOnly()

  async function load(): Promise<void> {
    // The three calls run side by side, and one rejection rejects `load` and leaves the old
    // entries in place.
    const [online, others] = await Promise.all([loadHomeInstitutions(), fetchOthers(), fetchInstitutionAppOptions()])
    entries.value = [
      ...online.map(({ id = 0, nameZh, name }) => ({ name: `${id} ${nameZh} ${name}`, read: () => readOnline(id) })),
      ...others.map(({ id, listCard, status }) => ({
        name: `${id} ${listCard?.nameZh} (${status})`,
        read: () => readOther(id),
      })),
    ]
  }

  // Not immediate, so nothing is read before `load` has set the entries. A second `load` assigns a
  // new array and thus reads again even at the same place.
  watch([entries, place], async () => {
    const isCurrent = latest.begin()
    // A place without an entry and a failed read both give undefined, which clears the school
    // rather than leaving the former one on show.
    const record = await entries.value[place.value]?.read().catch(() => undefined)
    // Quick steps can have several reads under way, so a late answer is dropped unless it is still
    // the current one.
    if (isCurrent()) school.value = record
  })

  // The length is added before the remainder because -1 % 5 is -1 in JavaScript: with five
  // entries, a step of -1 from 0 gives (0 - 1 + 5) % 5 = 4.
  const step = (by: number) => (place.value = (place.value + by + entries.value.length) % entries.value.length)

  return { load, names: computed(() => entries.value.map(({ name }) => name)), place, step, school }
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
  const path = `/admin/institutions/${id}`
  const { item, draft } = await authApiRequest<{ item: InstitutionAdminItem; draft?: InstitutionRecord }>({ path })
  // Pending changes win over the draft, and the draft over what is published. `id` comes last so
  // that it replaces any in the record.
  return { ...(item.pending ?? draft ?? item.published), id }
}
