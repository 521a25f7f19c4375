/** An administrator's check that pushes come all the way to this phone. */
import { requestOf } from '@/api/calls'
import { apiRequest } from '@/api/request'
import { toList, toText } from '@/base/fields'
import { firstCodePoints } from '@/base/text'
import { t } from '@/locale/lookup'
import type { PushSelfTestAnswer } from '@/model/account/account-answers'
import { testPushes } from '@/model/notices/calls'
import { whileLoading } from '@/phone/layers/feedback'
import { registerPushClient } from '@/shell/push/push-permission'
import { wordsOf } from '@/ui/use-action'
import { showNotice } from '../show-notice'

/**
 * Counted in code points, so the cut never splits a character such as an emoji in two.
 */
const DETAIL_LENGTH = 160

export async function runPushSelfTest(): Promise<void> {
  const outcome = await whileLoading(t('settings.pushSelfTestLoading'), async () => {
    // Comes before the test, so that this phone is registered by the time the server sends.
    await registerPushClient()
    // Allows up to 45 seconds for the answer.
    return apiRequest(requestOf(testPushes, {}, { timeout: 45_000 }))
  }).then(describeAnswer, error => describeFailure(wordsOf(error)))
  // Shown for success and failure alike, once the loading layer's work has settled.
  await showNotice(t('settings.pushSelfTest'), outcome)
}

function describeAnswer({ sent = 0, reason, errors, clientList, clients = 0, config }: PushSelfTestAnswer): string {
  // The list wins over the number: an empty list counts as 0 clients even if `clients` says 2.
  const clientCount = clientList?.length ?? clients
  // The order matters: a malformed app id is told before missing clients, and both before any
  // count of pushes sent.
  if (config?.appIdMalformed && config.hint) return config.hint
  if (reason === 'NO_CLIENT' || clientCount <= 0) return t('settings.pushSelfTestNoClient')
  if (reason === 'NOT_CONFIGURED') return t('settings.pushSelfTestNotConfigured')
  if (sent > 0) return t('settings.pushSelfTestOk', { sent, clients: clientCount })
  // Tells the first error, else the reason; when both are empty, `describeFailure` falls back to a
  // general text.
  return describeFailure(toText(toList(errors)[0]) || toText(reason))
}

function describeFailure(words: string): string {
  const detail = firstCodePoints(words || t('settings.pushSelfTestUnknown'), DETAIL_LENGTH)
  return t('settings.pushSelfTestFail', { detail })
}
