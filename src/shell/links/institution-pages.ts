/** The ways to the page of a school, and back to it from a chat. */
import { toText } from '@/base/fields'
import { writeLogLine } from '@/base/log'
import { withTimeout } from '@/base/timers'
import { t } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import { goBack, preloadPage, pushPage, switchTab } from '@/phone/pages'
import { prepareInstitutionDetailFromShareId } from '@/records/institutions/detail-preparation'
import { institutionDetailUrl } from '../share/share-open'
import {
  clearInstitutionCsReturn,
  peekInstitutionCsReturn,
  setPendingReopenInstDetail,
  type InstitutionReturn,
} from './hand-off'

const HOME_TAB = '/pages/index/index'
/** Longer than this nobody waits for a school to be filled before it opens. */
const PREPARATION_MS = 1500

/** For links and shared cards: what is opened next then stands at once. Never rejects. */
export async function fillInstitutionDetail(id: unknown): Promise<void> {
  const preparation = prepareInstitutionDetailFromShareId(id)
  await withTimeout(preparation, PREPARATION_MS, () => 'takes too long').catch(reason =>
    writeLogLine('warn', 'institution-detail', 'prepare institution failed', reason),
  )
}

/** Never rejects: the person is told when the page can't be loaded. */
export async function openInstitutionDetail(id: unknown): Promise<void> {
  const url = institutionDetailUrl(toText(id))
  try {
    await pushPage(url, { motion: 'none' })
  } catch (error) {
    writeLogLine('warn', 'institution-detail', `${url} did not open`, error)
    showToast(t('common.loadFailed'))
  }
}

/** Brings its code ahead. */
export function preloadInstitutionDetailPage(): void {
  preloadPage(institutionDetailUrl('0')).catch(() => {})
}

/** From a chat to the school that it was opened from. False when none is known: the caller then goes back by itself. */
export function returnToInstitutionDetail(given?: InstitutionReturn): boolean {
  const target = given ?? peekInstitutionCsReturn()
  if (!given) clearInstitutionCsReturn()
  if (!target?.id) return false
  void goBack({ atFirstPage: () => openAgain(target) })
  return true
}

async function openAgain({ mode, id }: InstitutionReturn): Promise<void> {
  if (mode === 'page') return openInstitutionDetail(id)
  setPendingReopenInstDetail(id)
  await switchTab(HOME_TAB)
}
