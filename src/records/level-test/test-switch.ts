/** Whether the server lets people take the level test. Until one has said so, the test is "coming soon". */
import { readPublicly } from '@/api/calls'
import { readAppConfig } from '@/model/system-settings/calls'
import { storage } from '@/phone/storage/storage'

const KEY = 'level_test_open_v1'

/** What is known, without asking. */
export function isLevelTestOpen(): boolean {
  return storage.get(KEY) === true
}

/** Without an answer, what was known last still holds. */
export async function fetchLevelTestOpen(): Promise<boolean> {
  const config = await readPublicly(readAppConfig).catch(() => undefined)
  if (config) storage.set(KEY, config.levelTestOpen === true)
  return isLevelTestOpen()
}
