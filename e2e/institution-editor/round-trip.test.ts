/** Opening a school in the editor and saving it untouched must not cost it anything. No browser is needed for that. */
import { expect, test, vi } from 'vitest'
import { isRecord } from '@/base/fields'
import { collectMediaRefs } from '@/base/media-ref'
import { createInstitutionEditor } from '@/features/institution-editor/editor-context'
import { buildClassTuitionPeriods } from '@/model/classes/class-prices'
import { withOwnPrices } from '@/model/classes/own-prices'
import { computeInstitutionFieldChanges } from '@/model/institution/audit/institution-changes'
import type { InstitutionEditAnswer } from '@/model/institution/audit/editor-answers'
import type { InstitutionRecord } from '@/model/institution/institution'
import { readInstitution } from '@/model/institution/read-institution'
import { apiAs } from '../support/harness'

let role = ''
vi.mock('@/session/session-store', async original => ({ ...(await original<object>()), getCurrentRole: () => role }))

/** Its fields are brought into today's forms, so only its pictures can be compared. */
const OLD_RECORD = 109

/** What every save works out anew from other fields, or leaves to the server. */
const REWRITTEN = [
  ...['classMinCount', 'classMaxCount', 'classSize', 'classType', 'homeShowcaseClassKeys'],
  ...['tuition', 'tuitionPerWeek', 'tuitionTable', 'tuitionWeekPrices'],
  ...['businessHours', 'certTagLibrary'],
]

/** The paths at which `after` no longer says what `before` said. It may say more. */
function lostIn(before: unknown, after: unknown, path = ''): string[] {
  if (typeof before !== 'object' || before === null) {
    const saidNothing = !before || before === '0'
    return saidNothing || before === after ? [] : [`${path}: ${before} → ${JSON.stringify(after)}`]
  }
  const parts = isRecord(after) || Array.isArray(after) ? (after as Record<string, unknown>) : {}
  return Object.entries(before).flatMap(([name, value]) => lostIn(value, parts[name], `${path}.${name}`))
}

/** What families are asked for each class. */
function pricesOf(content: InstitutionRecord) {
  const school = readInstitution(content)
  const { classDefs = [] } = school.enrollmentConfig ?? {}
  return classDefs.map(({ key }) => buildClassTuitionPeriods(school, key, 'zh-Hans'))
}

function loadAndBuild(id: number, content: InstitutionRecord, { item, draft = null }: InstitutionEditAnswer) {
  const { form } = createInstitutionEditor({ id, isAdminMode: role !== 'merchant' })
  form.fillForm(readInstitution(content), { published: item?.published ?? null, draft })
  const built: InstitutionRecord = JSON.parse(JSON.stringify(form.buildContent().content))
  for (const store of form.stores) store.dispose?.()
  return built
}

test.each(['merchant', 'supervisor', 'admin'])('every demo school comes out as it went in (%s)', async as => {
  role = as
  const admin = apiAs('admin')
  const { list } = await admin.get<{ list: { id: number }[] }>('/admin/institutions?lite=1')
  expect(list.length).toBeGreaterThan(20)

  for (const { id } of list) {
    const answer = await admin.get<InstitutionEditAnswer>(`/admin/institutions/${id}`)
    const stored = answer.draft ?? answer.item!.published!
    const strangers = { addedLater: { by: 'a newer server' }, whatsapp: '1', salesCount: 3, seatLockDeposit: 'RM 9' }
    const built = loadAndBuild(id, { ...stored, ...strangers }, answer)

    // Classes without prices get those of the school, which is what families pay for them.
    const priced = { ...stored, enrollmentConfig: withOwnPrices(readInstitution(stored)) }
    const kept = Object.fromEntries(Object.entries(priced).filter(([name]) => !REWRITTEN.includes(name)))
    const keysOf = (content: object) => collectMediaRefs(content).map(({ key }) => key)
    expect.soft(keysOf(built), `pictures of ${id}`).toEqual(expect.arrayContaining(keysOf(kept)))
    if (id !== OLD_RECORD) expect.soft(lostIn(kept, built), `school ${id}`).toEqual([])

    expect.soft(pricesOf(built), `prices of ${id}`).toEqual(pricesOf(stored))

    // Old materials get the covers of their templates.
    const changes = computeInstitutionFieldChanges(stored, built).map(({ key }) => key)
    const listed = changes.filter(key => ![...REWRITTEN, 'teachingMaterials'].includes(key))
    if (id !== OLD_RECORD) expect.soft(listed, `what reviewers are told of ${id}`).toEqual([])

    expect(Object.keys(strangers).filter(name => name in built)).toEqual(['addedLater'])
    expect(built.category).toBe('english')
    expect.soft(loadAndBuild(id, built, answer), `second save of ${id}`).toEqual(built)
  }
})
