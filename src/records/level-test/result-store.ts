/** Finished tests. The last one stays on the phone; those of a learner profile also go to the server. */
import { ApiError, errorCodeOf } from '@/api/api-error'
import { isRecord, toList, type LooseRecord } from '@/base/fields'
import { writeLogLine } from '@/base/log'
import type { MessagePair } from '@/locale/family'
import { localText } from '@/locale/lookup'
import { listResults, listResultsOf, saveResult, type ResultQuery } from '@/model/level-test/calls'
import { toShownResult, type AssessmentResult, type ShownResult } from '@/model/level-test/results/result-record'
import { showToast } from '@/phone/layers/feedback'
import { storage } from '@/phone/storage/storage'
import { send } from '@/session/auth-request'
import { ownerStore } from '@/session/owner/owner-store'
import { isSignedInAs } from '@/session/owner/owner-sync'
import { getUserOwnerKey } from '@/session/session-store'

const LAST_RESULT_KEY = 'cefr_assessment_last_result'
const GUEST_RESULT_KEY = 'cefr_assessment_guest_last'
const MAX_UNSENT = 20
/** By the server's code. These won't change, so the result stays on the phone alone. */
const REFUSALS: Readonly<Record<string, MessagePair>> = {
  READ_ONLY: ['配偶档案仅可查看，本次成绩未存入档案', 'Spouse profile is view-only. This result was not added to it'],
  NOT_FOUND: [
    '学习档案已不存在，本次成绩只保存在这部手机上',
    'This profile no longer exists. The result stays on this phone only',
  ],
}

/** Oldest first. */
const unsentResults = ownerStore('cefr_results_unsent_v1_', stored =>
  toList(stored as readonly AssessmentResult[] | undefined).filter(isRecord),
)

/** What the result page shows. */
export function readLastResult(): ShownResult | undefined {
  const stored = storage.get(LAST_RESULT_KEY)
  return isRecord(stored) ? toShownResult(stored) : undefined
}

export function storeLastResult(result: AssessmentResult | LooseRecord): void {
  storage.set(LAST_RESULT_KEY, result)
}

export function storeGuestResult(result: AssessmentResult): void {
  storage.set(GUEST_RESULT_KEY, result)
  storeLastResult(result)
}

/** After staff have deleted everybody's results on the server. */
export function wipeLocalResults(): void {
  for (const key of [LAST_RESULT_KEY, GUEST_RESULT_KEY, 'cefr_assessment_guest_history']) storage.remove(key)
}

/** Never rejects: a result that can't be sent now is sent later. The owner is whoever began the test. */
export async function saveAssessmentResult(result: AssessmentResult, profileId: string, owner: string): Promise<void> {
  storeLastResult(result)
  // Listed before the request starts, so that it also survives an app that is closed meanwhile.
  const upload = { ...result, profileId: result.profileId || profileId }
  unsentResults.write([...unsentResults.read(owner), upload].slice(-MAX_UNSENT), owner)
  await sendUnsentResults()
}

/** Never rejects. The server keeps a result only once, however often it arrives. */
export async function sendUnsentResults(): Promise<void> {
  const owner = getUserOwnerKey()
  for (const result of unsentResults.read(owner)) {
    if (!isSignedInAs(owner)) return
    try {
      await send(saveResult, result)
      stopSending(result, owner)
    } catch (error) {
      writeLogLine('warn', 'cefr', 'cloud save failed', error)
      const reason = REFUSALS[errorCodeOf(error)]
      if (reason) {
        stopSending(result, owner)
        showToast(localText(reason), { duration: 3500 })
      }
      // A refusal concerns this result alone. Without any answer the others would only wait as long.
      if (!(error instanceof ApiError && error.statusCode)) return
    }
  }
}

function stopSending({ finishedAt }: AssessmentResult, owner: string): void {
  const others = unsentResults.read(owner).filter(each => each.finishedAt !== finishedAt)
  unsentResults.write(others, owner)
}

async function fetchResults(profileId: string, adminUid: string, query: ResultQuery) {
  const asked = { profileId, ...query }
  const answer = await (adminUid ? send(listResultsOf, { uid: adminUid, ...asked }) : send(listResults, asked))
  return toList(answer.list).filter(isRecord).map(toShownResult)
}

/** With `adminUid`, an administrator reads the profile of that user. Only the newest has the details of its answers. */
export function fetchLearnerProfileResults(profileId: string, adminUid = ''): Promise<ShownResult[]> {
  return fetchResults(profileId, adminUid, { brief: 1 })
}

export async function fetchWholeResult(entry: ShownResult, profileId: string, adminUid = ''): Promise<ShownResult> {
  if (entry.details) return entry
  // Not every server sends one alone, or names them.
  const results = await fetchResults(profileId, adminUid, { id: entry.id })
  return results.find(({ id, finishedAt }) => id === entry.id && finishedAt === entry.finishedAt) ?? entry
}
