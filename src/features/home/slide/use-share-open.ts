/** Opens what a shared card is about: the one that has started the app, or one that waits since. */
import { ref } from 'vue'
import { toNumber } from '@/base/fields'
import { writeLogLine } from '@/base/log'
import { sleepMs } from '@/base/timers'
import { t, type MessageKey } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import { onPageLoad, onPageShow, pushPage } from '@/phone/pages'
import { fillInstitutionDetail } from '@/shell/links/institution-pages'
import { openReferral } from '@/shell/promotion/referral'
import {
  consumeShareOpenPending,
  resolveShareOpenTarget,
  type ShareOpenQuery,
  type ShareOpenTarget,
} from '@/shell/share/share-open'

const RETRY_MS = 400

export function useShareOpen(openSchool: (id: number) => void) {
  /** What the person is told meanwhile; null when nothing is being opened. */
  const progress = ref<MessageKey | null>(null)

  async function openShared(given?: ShareOpenQuery): Promise<void> {
    const found = progress.value ? null : resolveShareOpenTarget(given)
    if (!found) return
    progress.value = 'home.opening'
    try {
      await open(found.target)
      consumeShareOpenPending()
    } catch (error) {
      // It waits for the next time that the page shows.
      writeLogLine('warn', 'home', 'mp share open failed', error)
      showToast(t('home.shareOpenFailed'))
    }
    progress.value = null
  }

  async function open({ kind, id, code, url }: ShareOpenTarget): Promise<void> {
    const institutionId = kind === 'inst' ? toNumber(id) : null
    if (code) {
      progress.value = 'home.openingThePromotion'
      await openReferral(code, 'mp-share')
    } else if (institutionId) {
      progress.value = 'home.loadingTheSchool'
      await fillInstitutionDetail(institutionId)
      openSchool(institutionId)
    } else {
      if (kind === 'mdac') progress.value = 'home.openingTheArrivalCard'
      await pushPage(url).catch(() => sleepMs(RETRY_MS).then(() => pushPage(url)))
    }
  }

  onPageLoad(query => void openShared(query))
  onPageShow(() => void openShared())

  return { progress }
}
