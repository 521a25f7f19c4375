/** Offers a newer build, and fetches it from where this phone gets its apps. */
import { toNumber, toRecord, toText } from '@/base/fields'
import { t } from '@/locale/lookup'
import type { AppUpdateInfo } from '@/model/update/update-settings'
import { installPackage, restartApp, updatesByRestart } from '@/phone/device/app-package'
import { copyToClipboard, openOutside } from '@/phone/device/device'
import { getCachedSystemInfo } from '@/phone/device/system'
import { showDialog, showToast, whileLoading } from '@/phone/layers/feedback'
import { downloadFile } from '@/phone/network/http'
import { deleteFile } from '@/phone/storage/files'
import { storage } from '@/phone/storage/storage'
import { productSite } from '../share/share-links'

const SKIP_KEY = 'app_update_skip_v1'
const SKIP_MS = 86_400_000
const DOWNLOAD_TIMEOUT_MS = 600_000

/** For a day after it was put off. */
export function isUpdateSkipped(code: unknown): boolean {
  const { versionCode, until } = toRecord(storage.get(SKIP_KEY))
  return versionCode === (toNumber(code) ?? 0) && Date.now() < (toNumber(until) ?? 0)
}

/** The offer for which this very build was started anew: what runs now is the newest that there is. */
const RESTART_KEY = 'app_update_restart_v1'

function restartFor({ latestVersionCode, latestVersion, minVersionCode, minVersion }: AppUpdateInfo): string {
  const { appVersionCode } = getCachedSystemInfo()
  return [appVersionCode, latestVersionCode, latestVersion, minVersionCode, minVersion].join(' ')
}

/** False when the offer names a build that the server doesn't deliver yet. */
export function isToBeHad(info: AppUpdateInfo): boolean {
  return !updatesByRestart() || storage.get(RESTART_KEY) !== restartFor(info)
}

let isOpen = false

/** A forced one stays until a newer build runs. */
export async function showUpdateDialog(info: AppUpdateInfo, forced: boolean): Promise<void> {
  if (isOpen) return
  isOpen = true
  try {
    do {
      if (await askToUpdate(info, forced)) await openUpdate(info)
      else storage.set(SKIP_KEY, { versionCode: toNumber(info.latestVersionCode) ?? 0, until: Date.now() + SKIP_MS })
    } while (forced && isToBeHad(info))
  } finally {
    isOpen = false
  }
}

function askToUpdate({ title, latestVersion, notes }: AppUpdateInfo, forced: boolean): Promise<boolean> {
  const version = toText(latestVersion) && `${t('aboutApp.version')} ${toText(latestVersion)}`
  return showDialog({
    title: toText(title) || t('aboutApp.newVersionTitle'),
    text: [version, toText(notes)].filter(Boolean).join('\n') || t('aboutApp.newVersionText'),
    confirmText: t('aboutApp.update'),
    cancelText: t('aboutApp.later'),
    noCancel: forced,
    stays: forced,
  })
}

async function openUpdate(info: AppUpdateInfo): Promise<void> {
  if (updatesByRestart()) {
    storage.set(RESTART_KEY, restartFor(info))
    return restartApp()
  }
  const { platform } = getCachedSystemInfo()
  const page = toText(info.downloadPageUrl) || productSite()
  if (platform === 'ios') await openExternalUrl(info.iosStoreUrl || page)
  else if (platform === 'harmonyos') await openExternalUrl(info.harmonyDownloadUrl || page)
  else if (platform === 'android') await openExternalUrl(await installUpdate(toText(info.androidApkUrl), page))
  else await openExternalUrl(page)
}

/** Gives the address to go on with when the phone didn't take the package, else "". */
async function installUpdate(url: string, page: string): Promise<string> {
  // Anybody on the way could have changed what comes by another road.
  if (!url.startsWith('https://')) return page
  const download = () => downloadFile({ url, timeout: DOWNLOAD_TIMEOUT_MS })
  const file = await whileLoading(t('aboutApp.downloading'), download).catch(() => null)
  if (!file?.tempFilePath) return url
  try {
    await installPackage(file.tempFilePath)
    showToast(t('aboutApp.installing'), { icon: 'success' })
    return ''
  } catch {
    await deleteFile(file.tempFilePath).catch(() => {})
    return page
  }
}

/** False when there is nothing to open, or no way to hand it on. */
async function openExternalUrl(address: unknown): Promise<boolean> {
  const url = toText(address)
  if (!url) return false
  try {
    await openOutside(url)
  } catch {
    const isCopied = await copyToClipboard(url)
      .then(() => true)
      .catch(() => false)
    if (isCopied) showToast(t('aboutApp.linkCopied'))
    return isCopied
  }
  return true
}
