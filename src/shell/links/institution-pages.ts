/** The ways to the page of a school. */
import { toText } from '@/base/fields'
import { writeLogLine } from '@/base/log'
import { withTimeout } from '@/base/timers'
import { t } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import { preloadPage, pushPage } from '@/phone/pages'
import { institutionDetailUrl } from '../share/share-open'

/** Longer than this nobody waits for a school to be filled before it opens. */
const PREPARATION_MS = 1500

/** For links and shared cards: what is opened next then stands at once. Never rejects. */
export async function fillInstitutionDetail(id: unknown): Promise<void> {
  await withTimeout(prepare(id), PREPARATION_MS, () => 'takes too long').catch(reason =>
    writeLogLine('warn', 'institution-detail', 'prepare institution failed', reason),
  )
}

/** Few starts have a school to open, so the code that reads one stays out of them. */
async function prepare(id: unknown): Promise<void> {
  const { prepareInstitutionDetailFromShareId } = await import('@/records/institutions/detail-preparation')
  await prepareInstitutionDetailFromShareId(id)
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
