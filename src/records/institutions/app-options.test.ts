/*
 * Checks when options are asked for, kept and replaced, with a fake server in place of the
 * network. The modules under test hold their caches in memory for the whole run, so the tests
 * build on each other's state and use a new section where they need a fresh one. Schools share one
 * load, while sections are tracked one by one.
 */
import { describe, expect, it, vi } from 'vitest'
import { storage } from '@/phone/storage/storage'
import { noNetwork, requests, setServer } from '@/phone/testing/http'
import { fetchPublicHubAppOptions, getHubAppOptions, patchHubAppOptions } from '../hub/hub-options'
import { fetchInstitutionAppOptions, getCachedInstitutionAppOptions } from './app-options'

vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
// The mock is hoisted above `regions`, which works because `regions` is read only once `send` is
// called. Every change by staff gets the same answer, whatever was asked.
vi.mock('@/session/auth-request', () => ({ send: async () => regions('新区') }))
vi.stubGlobal('location', { origin: 'http://app.test' })

const regions = (...labels: string[]) => ({ regionOptions: labels.map(zh => ({ zh })) })
const labelsOf = (options: { regionOptions: { zh: string }[] }) => options.regionOptions.map(({ zh }) => zh)

describe('the options of schools', () => {
  it('are asked for once in a run, also when an earlier run has left some', async () => {
    // Kept under the former key. Reading it fills the cache but doesn't count as a load, so the
    // fetch below still asks the server.
    storage.set('institution_app_options_v1', JSON.stringify(regions('槟城')))
    expect(labelsOf(getCachedInstitutionAppOptions())).toEqual(['槟城'])
    setServer(() => ({ data: regions('槟城', '怡保') }))
    // Two pages that open together
    for (const options of await Promise.all([fetchInstitutionAppOptions(), fetchInstitutionAppOptions()])) {
      expect(labelsOf(options)).toEqual(['槟城', '怡保'])
    }
    expect(labelsOf(await fetchInstitutionAppOptions())).toEqual(['槟城', '怡保'])
    expect(requests).toHaveLength(1)
  })

  // One answer fails by its status although its data is good, the other has text where a record
  // belongs. Neither touches the cache, hence the very same object.
  it.each([{ status: 500, data: regions('x') }, { data: '<html>' }])('stay with the answer %j', async answer => {
    const before = getCachedInstitutionAppOptions()
    setServer(() => answer)
    expect(await fetchInstitutionAppOptions({ force: true })).toBe(before)
  })
})

describe('the options of a section', () => {
  it('are asked for until there is an answer; none come with the app', async () => {
    expect(getHubAppOptions('life')).toEqual({ regionOptions: [], homeSloganTagOptions: [] })
    // This has to come before the first read of "stay": a section is looked up in storage once and
    // then stays in memory.
    storage.set('hub_app_options_v1', { stay: regions('怡保') })
    setServer(noNetwork)
    expect(labelsOf(await fetchPublicHubAppOptions('stay'))).toEqual(['怡保'])
    setServer(() => ({ data: regions('双子塔') }))
    await fetchPublicHubAppOptions('stay')
    // The section is trimmed, so this call finds the answer of the one before and makes no
    // request.
    expect(labelsOf(await fetchPublicHubAppOptions(' stay '))).toEqual(['双子塔'])
    expect(requests).toHaveLength(1)
  })

  it('are at once as staff have changed them, whatever an older answer says', async () => {
    setServer(() => ({ data: regions('旧区') }))
    // The count of changes is noted as the call starts. The change below raises it from none to 1,
    // so the answer "旧区" is dropped.
    const reading = fetchPublicHubAppOptions('sport')
    await patchHubAppOptions({ module: 'sport', action: 'addRegion', label: '新区' })
    expect(labelsOf(await reading)).toEqual(['新区'])
    // Changes are counted by section: one to "sport" leaves a pending answer for "food" valid.
    const readingOther = fetchPublicHubAppOptions('food')
    await patchHubAppOptions({ module: 'sport', action: 'addRegion', label: '新区' })
    expect(labelsOf(await readingOther)).toEqual(['旧区'])
    expect(labelsOf(getHubAppOptions('sport'))).toEqual(['新区'])
    expect(storage.get('hub_app_options_v1')).toMatchObject({ sport: { regionOptions: [{ zh: '新区' }] } })
  })
})
