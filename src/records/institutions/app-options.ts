/** The options that staff keep for all schools: regions, slogan tags, class types. */
import { readPublicRecord } from '@/api/request'
import { latestOnly } from '@/base/latest'
import { changeAppOptions, readAppOptions } from '@/model/institution/calls'
import {
  defaultInstitutionAppOptions,
  normalizeInstitutionAppOptions,
  setInstitutionRegionOptions,
  type InstitutionAppOptions,
  type OptionChange,
} from '@/model/institution/options'
import { storage } from '@/phone/storage/storage'
import { send } from '@/session/auth-request'
import { readStoredRecord } from '../stored-record'

const KEY = 'institution_app_options_v2'
const FORMER_KEY = 'institution_app_options_v1'

const DEFAULTS = defaultInstitutionAppOptions()
let known: InstitutionAppOptions | null = null
/** The options are loaded once in each run of the app, and again after a failure. */
let load: Promise<void> | null = null
const latest = latestOnly()

/** The options of this run, of an earlier one, or those that the app comes with. */
export function getCachedInstitutionAppOptions(): InstitutionAppOptions {
  if (known) return known
  const stored = readStoredRecord(KEY, FORMER_KEY)
  return Object.keys(stored).length > 0 ? goBy(stored) : DEFAULTS
}

function goBy(options: unknown): InstitutionAppOptions {
  known = normalizeInstitutionAppOptions(options)
  setInstitutionRegionOptions(known.regionOptions)
  return known
}

/** Never rejects: without an answer there are the cached ones. */
export async function fetchInstitutionAppOptions({ force = false } = {}): Promise<InstitutionAppOptions> {
  if (force || !load) load = loadOptions()
  await load
  return getCachedInstitutionAppOptions()
}

async function loadOptions(): Promise<void> {
  const isCurrent = latest.begin()
  const options = await readPublicRecord(readAppOptions.path)
  if (!isCurrent()) return
  if (options) storage.set(KEY, goBy(options))
  else load = null
}

/** Resolves with all options as they are then. The cached ones follow when they are fetched by force. */
export function patchInstitutionAppOptions(change: OptionChange): Promise<unknown> {
  return send(changeAppOptions, change)
}
