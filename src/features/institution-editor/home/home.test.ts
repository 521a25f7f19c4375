import { beforeEach, expect, test, vi } from 'vitest'
import type { InstitutionRecord } from '@/model/institution/institution'
import { normalizeInstitutionAppOptions } from '@/model/institution/options'
import { fetchInstitutionAppOptions, patchInstitutionAppOptions } from '@/records/institutions/app-options'
import { createCertificatesStore } from '../certificates/certificates-store'
import { createEditorCore } from '../core/editor-core'
import { createHomeStore } from './home-store'
import { useHomeTagLibrary, useRegionLibrary } from './library-actions'

let role = ''
const cached = normalizeInstitutionAppOptions({ regionOptions: ['槟城乔治市'], homeSloganTagOptions: ['甲'] })
const current = { regionOptions: ['槟城乔治市', '槟城'], homeSloganTagOptions: ['甲', '乙'] }

vi.mock('@/session/session-store', async original => ({ ...(await original<object>()), getCurrentRole: () => role }))
vi.mock('@/phone/layers/feedback', () => ({ showToast: vi.fn() }))
vi.mock('@/records/institutions/app-options', () => ({
  getCachedInstitutionAppOptions: () => cached,
  fetchInstitutionAppOptions: vi.fn(),
  patchInstitutionAppOptions: vi.fn(),
}))
const patch = vi.mocked(patchInstitutionAppOptions)

beforeEach(() => {
  vi.resetAllMocks()
  vi.mocked(fetchInstitutionAppOptions).mockResolvedValue(normalizeInstitutionAppOptions(current))
})

function open(as: string, draft: InstitutionRecord, published: InstitutionRecord | null = null) {
  role = as
  const core = createEditorCore({ id: 1, isAdminMode: as !== 'merchant' })
  const home = core.form.add(createHomeStore(core))
  const certificates = core.form.add(createCertificatesStore(core))
  core.form.fillForm(draft, { published, draft })
  return { ...core.form, home, certificates }
}

const tagged = (names: string) => ({
  homeSloganTags: [...names],
  certTags: [...names].map(label => ({ label, labelEn: '', img: '' })),
})
const option = (key: string) => ({ key, zh: key, en: key })

test.each([
  ['admin', '甲乙丙', '丙丁甲'],
  ['merchant', '甲乙丙', '丙甲乙'],
  ['merchant', '', '丙丁甲'],
  ['supervisor', '甲乙丙', '甲乙丙'],
])('%s, with "%s" published and "丙丁甲" in the draft, saves the tags "%s"', (as, published, saved) => {
  expect(open(as, tagged('丙丁甲'), tagged(published)).content.value).toMatchObject(tagged(saved))
})

test('only the server’s libraries drop a tag or decide on the region, and that is no edit', async () => {
  const { home, content, isDirty } = open('admin', { region: '槟城', ...tagged('甲乙丙') })
  vi.mocked(fetchInstitutionAppOptions).mockResolvedValueOnce(cached)
  await home.appOptions.load()
  expect(content.value.homeSloganTags).toEqual([...'甲乙丙'])

  await home.appOptions.load()
  expect(content.value).toMatchObject({ region: '槟城', homeSloganTags: [...'甲乙'] })
  expect(isDirty.value).toBe(false)
})

// The second is the key of the region.
test.each(['槟城', 'penang'])('"%s" follows a renaming and a removal, but no addition', async region => {
  const { home } = open('admin', { region })
  await home.appOptions.load()
  const regions = useRegionLibrary(home)
  patch.mockResolvedValueOnce({ regionOptions: ['新山', '北海'] })
  await regions.rename({ ...option('槟城'), key: 'penang' }, { zh: '北海', en: '', dimension: '' })
  expect(home.region.value).toBe('北海')
  patch.mockResolvedValueOnce({ regionOptions: ['新山', '北海', '太平'] })
  await regions.add({ zh: '太平', en: '', dimension: '' })
  expect(home.region.value).toBe('北海')
  patch.mockResolvedValueOnce({ regionOptions: ['新山', '太平'] })
  await regions.onRemove(option('北海'))
  expect(home.region.value).toBe('')
})

test('a renamed tag keeps its place, and a second try sends only the dimension that failed', async () => {
  const { home } = open('admin', tagged('甲乙'))
  await home.appOptions.load()
  const save = () => useHomeTagLibrary(home).rename(option('甲'), { zh: '丁', en: '丁', dimension: 'teachers' })
  patch.mockResolvedValue({ homeSloganTagOptions: ['丁', '乙'] })
  patch.mockResolvedValueOnce({ homeSloganTagOptions: ['丁', '乙'] }).mockRejectedValueOnce(new Error('网络错误'))

  expect([await save(), await save(), home.homeSloganTags.value]).toEqual([false, true, [...'丁乙']])
  expect(patch.mock.calls.map(([change]) => change)).toEqual([
    { action: 'renameHomeSloganTag', oldLabel: '甲', newLabel: '丁', newLabelEn: '丁' },
    ...Array(2).fill({ action: 'setHomeSloganTagDimension', label: '丁', dimension: 'teachers' }),
  ])
})

test('certificates stay chosen through the library’s changes, and are saved in its order', () => {
  const { certificates, content } = open('admin', tagged('甲乙'))
  const { add, rename, onMove, onRemove } = certificates.library
  expect([add({ zh: '乙', en: '' }), rename(option('甲'), { zh: '乙', en: '' })]).toEqual([false, false])
  add({ zh: '丙', en: '' })
  rename(option('甲'), { zh: '丁', en: '' })
  onRemove(option('乙'))
  onMove(option('丙'), -1)
  expect(content.value.certTags).toEqual(tagged('丙丁').certTags)
})
