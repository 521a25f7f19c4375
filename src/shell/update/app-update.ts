/** Whether there is a newer build of the app, and whether this one may still be used. */
import { requestOf } from '@/api/calls'
import { readPublicRecord } from '@/api/request'
import { atLeastZero, toNumber, toText } from '@/base/fields'
import type { MediaRegion } from '@/base/media-ref'
import { getAppLocale } from '@/locale/lookup'
import { getMediaReadRegion } from '@/media/signing/region'
import { findUpdate } from '@/model/update/calls'
import type { AppUpdateInfo } from '@/model/update/update-settings'
import { getCachedSystemInfo } from '@/phone/device/system'
import { isToBeHad, isUpdateSkipped, showUpdateDialog } from './update-dialog'

interface AppVersion {
  versionName: string
  versionCode: number
}

const TIMEOUT_MS = 10_000
const COOL_DOWN_MS = 6 * 3_600_000

// --- versions ----------------------------------------------------------------------------------------------------------

export function getLocalAppVersion(): AppVersion {
  const { appVersion, appVersionCode } = getCachedSystemInfo()
  return { versionName: appVersion, versionCode: appVersionCode }
}

/** "V1.0.3 122" */
export function formatVersionLabel(name: unknown, code: unknown): string {
  const plainName = toText(name).replace(/^v/i, '')
  return [plainName && `V${plainName}`, atLeastZero(code) || ''].filter(Boolean).join(' ')
}

/** "1.0.3" is lower than "1.0.10". */
function isVersionLower(a: string, b: string): boolean {
  const [left, right] = [a, b].map(parseVersionTriple)
  const difference = left!.map((part, index) => part - right![index]!).find(each => each !== 0)
  return difference !== undefined && difference < 0
}

function parseVersionTriple(name: string): [number, number, number] {
  const [major = 0, minor = 0, patch = 0] = (/\d+(\.\d+){0,2}/.exec(name)?.[0] ?? '').split('.').map(Number)
  return [major, minor, patch]
}

function isOlderThan({ versionName, versionCode }: AppVersion, code: unknown, name: unknown): boolean {
  const otherCode = toNumber(code) ?? 0
  if (otherCode > 0 && versionCode > 0) return versionCode < otherCode
  return versionName !== '' && toText(name) !== '' && isVersionLower(versionName, toText(name))
}

// --- the check ---------------------------------------------------------------------------------------------------------

/** Null when the service can't be reached or has nothing to say. */
async function fetchAppUpdateInfo(region: MediaRegion, locale: 'zh' | 'en'): Promise<AppUpdateInfo | null> {
  const answer = await readPublicRecord(requestOf(findUpdate, { region, locale }).path, { timeout: TIMEOUT_MS })
  return answer?.ok === false ? null : answer
}

async function compareWithOffer() {
  const local = getLocalAppVersion()
  const remote = await fetchAppUpdateInfo(getMediaReadRegion(), getAppLocale() === 'en' ? 'en' : 'zh')
  const isOffered = remote !== null && remote.enabled !== false
  const update = isOffered && isOlderThan(local, remote.latestVersionCode, remote.latestVersion)
  return { local, remote, isOffered, update }
}

type UpdateCheck =
  | { checked: false; reason: 'busy' | 'cooldown' }
  | {
      checked: true
      update: false
      reason?: 'disabled-or-empty'
      /** Nobody knows whether this is the latest build: the service gave no usable answer. */
      failed?: true
      local?: AppVersion
      remote?: AppUpdateInfo
    }
  | {
      checked: true
      update: true
      /** This build may not be used any more. */
      force?: boolean
      /** The person has put this one off, or it can't be had yet, so nothing was shown. */
      skipped?: true
      local: AppVersion
      remote: AppUpdateInfo
      latestLabel: string
    }

let isChecking = false
let lastCheckAt = 0

/** Offers a newer build in a dialog. By itself the app looks every six hours; `force` is for a person who asks. */
export async function checkForAppUpdate({ force = false } = {}): Promise<UpdateCheck> {
  if (isChecking) return { checked: false, reason: 'busy' }
  if (!force && Date.now() - lastCheckAt < COOL_DOWN_MS) return { checked: false, reason: 'cooldown' }
  isChecking = true
  try {
    const { local, remote, isOffered, update } = await compareWithOffer()
    lastCheckAt = Date.now()
    if (!remote) return { checked: true, update: false, reason: 'disabled-or-empty', failed: true }
    if (!isOffered) return { checked: true, update: false, reason: 'disabled-or-empty' }
    if (!update) return { checked: true, update, local, remote }
    const latestLabel = formatVersionLabel(remote.latestVersion, remote.latestVersionCode)
    const found = { checked: true, update, local, remote, latestLabel } as const
    const canUpdate = isToBeHad(remote)
    const isForced = canUpdate && isOlderThan(local, remote.minVersionCode, remote.minVersion)
    const isPutOff = !canUpdate || isUpdateSkipped(remote.latestVersionCode)
    if (!isForced && !force && isPutOff) return { ...found, skipped: true }
    void showUpdateDialog(remote, isForced)
    return { ...found, force: isForced }
  } finally {
    isChecking = false
  }
}

type ManualCheck =
  | { checked: false; update: false; reason: 'error' }
  | { checked: true; update: boolean; local: AppVersion; remote: AppUpdateInfo | null; latestLabel: string }

/** For pages that tell whether there is a newer build. Shows nothing itself. */
export async function checkForUpdateManually(): Promise<ManualCheck> {
  const { local, remote, isOffered, update } = await compareWithOffer()
  if (!remote) return { checked: false, update: false, reason: 'error' }
  const { latestVersion, latestVersionCode } = isOffered ? remote : {}
  const latestLabel = formatVersionLabel(latestVersion || local.versionName, latestVersionCode || local.versionCode)
  return { checked: true, update, local, remote: isOffered ? remote : null, latestLabel }
}
