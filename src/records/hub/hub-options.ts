/** Regions and slogan tags of each section of services. Unlike those of schools, none come with the app. */
import { readPublicly } from '@/api/calls'
import { isRecord, toRecord } from '@/base/fields'
import { changeServiceOptions, readEditedServiceOptions, readServiceOptions } from '@/model/hub/calls'
import type { HubAppOptions } from '@/model/hub/hub-answers'
import { normalizeBilingualOptionList, type OptionChange } from '@/model/institution/options'
import { storage } from '@/phone/storage/storage'
import { send } from '@/session/auth-request'
import { readStoredRecord } from '../stored-record'

const KEY = 'hub_app_options_v1'

/** By section. */
const known = new Map<string, HubAppOptions>()
/** Sections whose options have been asked for in this run. */
const fetched = new Set<string>()
/** How often staff have changed a section's options: an answer from before a change is told apart by it. */
const changes = new Map<string, number>()

function normalizeHubAppOptions(value: unknown = {}): HubAppOptions {
  const { regionOptions, homeSloganTagOptions } = toRecord(value)
  return {
    regionOptions: normalizeBilingualOptionList(regionOptions),
    homeSloganTagOptions: normalizeBilingualOptionList(homeSloganTagOptions),
  }
}

export function getHubAppOptions(module: string): HubAppOptions {
  const key = module.trim()
  const options = known.get(key) ?? normalizeHubAppOptions(readStoredRecord(KEY)[key])
  known.set(key, options)
  return options
}

function cacheHubAppOptions(module: string, options: HubAppOptions): void {
  const key = module.trim()
  known.set(key, options)
  storage.set(KEY, { ...readStoredRecord(KEY), [key]: options })
}

export function fetchPublicHubAppOptions(module: string, { force = false } = {}): Promise<HubAppOptions> {
  return fetchOptions(module, force, query => readPublicly(readServiceOptions, query))
}

export function fetchAdminHubAppOptions(module: string, { force = false } = {}): Promise<HubAppOptions> {
  return fetchOptions(module, force, query => send(readEditedServiceOptions, query))
}

/** Never rejects: without an answer there are the cached ones, and the next call asks again. */
async function fetchOptions(module: string, force: boolean, ask: (query: { module: string }) => Promise<unknown>) {
  const key = module.trim()
  if (fetched.has(key) && !force) return getHubAppOptions(key)
  const changesBefore = changes.get(key)
  const answer = await ask({ module: key }).catch(() => null)
  if (isRecord(answer) && changes.get(key) === changesBefore) {
    fetched.add(key)
    cacheHubAppOptions(key, normalizeHubAppOptions(answer))
  }
  return getHubAppOptions(key)
}

/** Resolves with the options of the section as they are then. */
export async function patchHubAppOptions(change: OptionChange & { module: string }): Promise<HubAppOptions> {
  const answer = await send(changeServiceOptions, change)
  const options = normalizeHubAppOptions(answer)
  const key = change.module.trim()
  changes.set(key, (changes.get(key) ?? 0) + 1)
  if (key) cacheHubAppOptions(key, options)
  return options
}
