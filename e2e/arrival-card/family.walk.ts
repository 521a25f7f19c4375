/**
 * Two phones of one family walk through the arrival card by chance, against the rules of the real server. Afterwards
 * nobody is there twice, nobody deleted has come back, and each field is as it was last entered.
 * `SEED=17 npx vitest run walk` walks one way again, and tells its steps.
 */
import { expect, test, vi } from 'vitest'
import { toRecord } from '@/base/fields'
import { toCloudTraveler, type MdacCloudTraveler } from '@/model/arrival-card/answers'
import { hasMdacPersonalData, type MdacForm } from '@/model/arrival-card/form'
import { readCloudTraveler } from '@/model/arrival-card/profile-merge'
import { storage } from '@/phone/storage/storage'
import { noNetwork, setServer } from '@/phone/testing/http'
import { refreshMdacTravelers } from '@/records/arrival-card/cloud-sync'
import { deleteMdacProfile } from '@/records/arrival-card/profile-changes'
import { migrateDraftToProfiles } from '@/records/arrival-card/profile-store'
import {
  addTraveler,
  deleteTraveler,
  saveSentTravelers,
  timedForm,
  travelersOf,
} from '../../server/arrival-card/travelers'
import type { Documents } from '../../server/core/documents'
import { useTravelerEntry } from '@/features/arrival-card/travelers/use-traveler-entry'
import { provideArrivalForm, type ArrivalForm } from '@/features/arrival-card/form/form-context'

interface TestPage {
  query: Record<string, string>
  isResumed: boolean
  look: { front: boolean; leaving: boolean }
  hooks: Record<'show' | 'hide' | 'unload', (() => void)[]>
  card: ArrivalForm
}

const world = vi.hoisted(() => ({
  signedInAs: 'u1',
  page: undefined as TestPage | undefined,
  passport: {},
  opened: '',
}))
vi.mock('better-sqlite3', () => ({ default: class {} }))
vi.mock('@/session/session-store', async original => ({
  ...(await original<object>()),
  getUserOwnerKey: () => world.signedInAs,
  getCurrentUser: () => (world.signedInAs === 'anonymous' ? null : {}),
}))
vi.mock('@/phone/pages', async () => {
  const listen = (name: 'show' | 'hide' | 'unload') => (hook: () => void) => void world.page!.hooks[name].push(hook)
  return {
    ...(await import('@/phone/testing/pages')),
    ...{ usePage: () => world.page, onPageLoad: () => {} },
    ...{ onPageShow: listen('show'), onPageHide: listen('hide'), onPageUnload: listen('unload') },
    pushPage: async (url: string) => void (world.opened = url),
    usePageTimers: () => ({ later: () => () => {}, every: () => () => {}, laterOnTop: () => () => {} }),
  }
})
vi.mock('@/phone/layers/feedback', () => ({
  ...{ showToast: () => {}, showDialog: async () => true, showActionSheet: async () => 0 },
  whileLoading: (_: string, work: () => unknown) => work(),
}))
vi.mock('@/records/recognition', () => {
  const scanPassportPhoto = async () => world.passport
  return {
    scanPassportPhoto,
    scanFlightTicketPhoto: {},
    scanAddressPhoto: {},
    recognizePassportImage: scanPassportPhoto,
  }
})
vi.mock('@/media/upload/pick', () => ({
  pickImageFromCameraOrAlbum: async () => '',
  isMediaPickCancelled: () => false,
}))
vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))

// --- the server --------------------------------------------------------------------------------------------------------

// eslint-disable-next-line @typescript-eslint/no-explicit-any
type Row = Record<string, any>

/** As much of the documents as the travelers need. */
function memoryDocuments(): Documents {
  const tables = new Map<string, Row[]>()
  let lastId = 0
  const fits = (row: Row, where: Row) =>
    Object.entries(where).every(([field, wanted]) => {
      if (typeof wanted !== 'object' || wanted === null) return row[field] === wanted
      if (row[field] === null || row[field] === undefined) return false
      return wanted.lte === undefined ? row[field] >= wanted.gte : row[field] <= wanted.lte
    })
  const collection = ({ name }: { name: string }) => {
    const rows = () => tables.get(name) ?? []
    const find = (where: Row) => structuredClone(rows().filter(row => fits(row, where)))
    return {
      find: (where: Row, { offset = 0 } = {}) => find(where).slice(offset),
      first: (where: Row) => find(where)[0],
      count: (where: Row) => find(where).length,
      insert(row: Row) {
        tables.set(name, [...rows(), structuredClone({ ...row, id: ++lastId })])
        return { ...row, id: lastId }
      },
      update(id: number, change: (row: Row) => void) {
        const row = rows().find(each => each.id === id)!
        change(row)
        return structuredClone(row)
      },
      delete: (where: Row) =>
        tables.set(
          name,
          rows().filter(row => !fits(row, where)),
        ),
    }
  }
  return { collection } as unknown as Documents
}

const UID = 1

function answerFor(db: Documents) {
  return ({ method = 'GET', path, data }: { method?: string; path: string; data?: unknown }) => {
    if (method === 'DELETE') deleteTraveler(db, UID, decodeURIComponent(path.split('/').at(-1)!))
    const sent = (toRecord(data).travelers ?? []) as MdacCloudTraveler[]
    saveSentTravelers(
      db,
      UID,
      sent.map(each => ({ ...readCloudTraveler(each)!, key: each.id })),
    )
    const travelers = travelersOf(db, UID).map(each => ({
      ...toCloudTraveler(each.key, each.label, each),
      source: each.source,
    }))
    return { data: { travelers } }
  }
}

// --- a walk ------------------------------------------------------------------------------------------------------------

const PEOPLE: Partial<MdacForm>[] = [
  { name: 'CHEN AN', passportNo: 'E10000001', dob: '1985-01-02' },
  { name: 'LIN NA', passportNo: 'E10000002', dob: '1986-03-04' },
  { name: 'CHEN LE', passportNo: 'E20000003', dob: '2016-05-06' },
]
/** Nobody knows his passport before it is typed. */
const HALF = 'ZHANG BO'
const REST = {
  ...{ sex: 'MALE', passportExpiry: '2031-06-30', nationality: 'CHN', placeOfBirth: 'CHN' },
  ...{ phoneCode: '86::CHINA', mobile: '13800138000' },
}
const ENTERED = ['email', 'flightNo', 'lastPort'] as const

function randomOf(seed: number) {
  let state = seed * 2654435761
  const next = () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296
  }
  return <T>(list: readonly T[]): T => list[Math.floor(next() * list.length)]!
}

/** Entries are numbered in their order. */
const numberIn = (entry = '') => parseInt(entry.slice(1))

const settle = () => vi.advanceTimersByTimeAsync(2500)

async function walk(seed: number, log: string[]): Promise<void> {
  const pick = randomOf(seed)
  const db = memoryDocuments()
  const serve = answerFor(db)
  const phones = [0, 1].map(() => ({
    stored: {} as Row,
    page: undefined as TestPage | undefined,
    isOnline: true,
    owner: 'u1',
  }))
  let phone = phones[0]!
  /** What was entered of each person who should be there. */
  const wanted = new Map<string, Partial<MdacForm>>()
  /** Typed on cards that name nobody yet. */
  const unclaimed = new Set<string>()
  let entries = 0
  world.signedInAs = 'u1'
  setServer(request => (phone.isOnline ? serve(request) : noNetwork()))
  for (const key of storage.keys()) storage.remove(key)

  const call = (name: 'show' | 'hide' | 'unload') => {
    phone.page!.look.front = name === 'show'
    for (const hook of phone.page!.hooks[name]) hook()
    return settle()
  }
  async function open(query: Record<string, string> = {}, isResumed = false) {
    const hooks = { show: [], hide: [], unload: [] }
    world.page = { query, isResumed, look: { front: true, leaving: false }, hooks, card: undefined! }
    world.page.card = provideArrivalForm()
    phone.page = world.page
    await call('show')
  }
  async function close() {
    await call('hide')
    await call('unload')
  }
  async function signInAs(owner: string) {
    await call('hide')
    phone.owner = world.signedInAs = owner
    await call('show')
  }
  async function take(other: (typeof phones)[number]) {
    await call('hide')
    phone.stored = allStored()
    for (const key of storage.keys()) storage.remove(key)
    phone = other
    world.signedInAs = phone.owner
    for (const [key, value] of Object.entries(phone.stored)) storage.set(key, value)
    if (phone.page) await call('show')
    else await open()
  }
  const allStored = () => Object.fromEntries(storage.keys().map(key => [key, storage.get(key)]))
  const card = () => phone.page!.card
  const other = () => phones.find(each => each !== phone)!
  const listed = () => migrateDraftToProfiles('u1').profiles.filter(({ form }) => form.name)
  /** Whoever was on it is there still, whatever was done on the page above or in another window. */
  async function comeBackTo(below: TestPage | undefined) {
    phone.page = below
    const { open, form } = card()
    const { name } = form
    const isNobody = open.card.value.updatedAt > 0 && !hasMdacPersonalData(form)
    await call('show')
    if (isNobody || listed().some(({ form }) => form.name === name))
      expect(card().form.name, 'the page shows').toBe(name)
  }
  async function goToList() {
    await call('hide')
    await refreshMdacTravelers('u1')
    return pick(listed())
  }
  function note(changes: Partial<MdacForm>): void {
    const { name } = card().form
    for (const [field, value] of Object.entries(changes)) {
      const entered = wanted.get(name) ?? {}
      const isLater = !(numberIn(value) <= numberIn(entered[field as keyof MdacForm]))
      if (!name) unclaimed.add(value)
      else if (isLater) wanted.set(name, { ...entered, [field]: value })
    }
    if (name && !wanted.has(name)) wanted.set(name, {})
  }
  /** What was typed before anybody was named is theirs who is named next. */
  function typedForNobody(): Partial<MdacForm> {
    const { form } = card()
    const typed = ENTERED.filter(field => !form.name && unclaimed.has(form[field]))
    for (const field of typed) unclaimed.delete(form[field])
    return Object.fromEntries(typed.map(field => [field, form[field]]))
  }

  const steps = {
    async enter() {
      const field = pick(ENTERED)
      const changes = { [field]: `X${++entries}${field === 'email' ? '@qq.com' : ''}` }
      log.push(`${card().form.name || 'nobody'} gets ${JSON.stringify(changes)}`)
      card().open.edit(changes)
      note(changes)
    },
    async name() {
      if (card().form.name || card().form.passportNo) return steps.enter()
      const { open: form } = card()
      const typed = typedForNobody()
      if (!wanted.has(HALF) && pick([true, false])) {
        log.push(`type the name of ${HALF}`)
        form.edit({ name: HALF })
        return note(typed)
      }
      const person = pick(PEOPLE)
      log.push(`type ${person.name}`)
      form.startTyping()
      for (const length of [4, 9]) form.edit({ passportNo: person.passportNo!.slice(0, length) })
      form.stopTyping()
      form.edit({ name: person.name })
      if (pick([true, false])) form.edit({ ...REST, dob: person.dob })
      note(typed)
    },
    async number() {
      if (card().form.name !== HALF) return steps.enter()
      const changes = { passportNo: `G${10000000 + ++entries}` }
      log.push(`${HALF} gets ${changes.passportNo}`)
      card().open.edit(changes)
      note(changes)
    },
    async invited() {
      log.push('fill in for a friend')
      await close()
      const before = travelersOf(db, UID)
      if (phone.isOnline && pick([true, false])) {
        log.push('on a new phone')
        for (const key of storage.keys()) storage.remove(key)
      }
      await open({ new: '1', inviteToken: `T${++entries}` })
      await steps.enter()
      const person = pick(PEOPLE)
      const isListed = [...before, ...listed()].some(({ form }) => form.name === person.name)
      const lender = card().travelers.chips.value.find(({ label }) => label === person.name)
      const way = pick(['scan', 'type', lender ? 'tap' : 'type'])
      log.push(`${way} ${person.name}, and save`)
      const typed = typedForNobody()
      world.passport = { ...REST, ...person }
      if (way === 'tap') card().travelers.switchProfile(lender!.id)
      if (way === 'scan') await card().scans.openScanSheet('passport')
      else card().open.edit({ ...REST, ...person })
      const rest = { email: typed.email ?? (card().form.email || `X${++entries}@qq.com`) }
      card().open.edit({ ...REST, ...rest })
      if (pick([true, false])) await pick([steps.reload, steps.reopen])()
      const { name, email, flightNo } = card().form
      const expected = { name: person.name, ...rest, flightNo: typed.flightNo ?? '' }
      expect({ name, email, flightNo }, 'the friend gets').toEqual(expected)
      const isOwn = way !== 'tap' && phone.isOnline && pick([true, false])
      // Whoever gets a filled form can't tell what its sender has only left as it was.
      const { lastPort } = card().form
      const seen = isOwn && lastPort ? { lastPort } : {}
      if (isOwn || !isListed) note({ ...seen, ...typed, ...rest })
      if (isOwn) {
        log.push('it was the family’s own invitation')
        const sent = timedForm({ ...card().form })
        addTraveler(db, { uid: UID, label: '', source: 'invite', expiresAt: null, ...sent })
      }
      await close()
      await open()
      if (isOwn || !phone.isOnline) return
      // What is entered for a friend changes nobody in the own list.
      // Two copies of one person on the server are one here.
      const isSingle = (name: string) => before.filter(({ form }) => form.name === name).length === 1
      for (const { form } of before.filter(({ form }) => isSingle(form.name)))
        expect(
          listed().map(({ form: own }) => own),
          'the own list',
        ).toContainEqual(form)
    },
    async guest() {
      const person = PEOPLE.find(({ name }) => !wanted.has(name!))
      if (!person || phones.some(({ isOnline }) => !isOnline)) return steps.enter()
      log.push(`a guest fills in ${person.name} for a friend`)
      await close()
      phone.owner = world.signedInAs = 'anonymous'
      const query = { new: '1', inviteToken: `T${++entries}` }
      await open(query)
      const email = `X${++entries}@qq.com`
      card().open.edit({ ...REST, ...person, email })
      note({ email })
      if (pick([true, false])) await steps.reload()
      log.push('sign in, and go on')
      if (pick([true, false])) await signInAs('u1')
      else {
        await close()
        phone.owner = world.signedInAs = 'u1'
        await open(query)
      }
      await steps.enter()
      await close()
      await open()
    },
    async scan() {
      const person = pick(PEOPLE)
      log.push(`scan ${person.name}`)
      const typed = typedForNobody()
      world.passport = { ...REST, ...person }
      await card().scans.openScanSheet('passport')
      note(typed)
    },
    async add() {
      log.push('add')
      card().travelers.addProfile()
    },
    async turn() {
      const chip = pick(card().travelers.chips.value)
      if (!chip || chip.id === card().open.activeProfileId.value) return
      log.push(`turn to ${chip.label}`)
      card().travelers.switchProfile(chip.id)
    },
    async remove() {
      // What the other phone has not sent yet is not deleted.
      if (phones.some(({ isOnline }) => !isOnline)) return
      const traveler = await goToList()
      if (traveler) {
        const { id, form: listedForm } = traveler
        log.push(`delete ${listedForm.name} in the list`)
        // Who is being typed on a blank form, too, stands there still.
        const isTypedAnew = [allStored(), other().stored].some(
          stored => stored.mdac_profiles_v1_u1?.begun?.form.name === listedForm.name,
        )
        deleteMdacProfile(id, 'u1')
        if (isTypedAnew) wanted.set(listedForm.name, {})
        else wanted.delete(listedForm.name)
        await settle()
      }
      if (pick([true, false])) return call('show')
      log.push('the card under the list closes')
      await call('unload')
      await open()
    },
    async correct() {
      const traveler = await goToList()
      const below = phone.page
      if (traveler) {
        log.push(`open ${traveler.form.name} from the list, and come back`)
        await open({ profileId: traveler.id })
        await pick([steps.enter, steps.number])()
        await close()
      }
      await comeBackTo(below)
    },
    async over() {
      log.push('a blank form opens over this page, and closes')
      await call('hide')
      const below = phone.page
      await open({ new: '1' })
      await pick([steps.name, steps.enter, steps.scan])()
      await steps.enter()
      await close()
      await comeBackTo(below)
    },
    async addInList() {
      const person = pick([undefined, ...PEOPLE])
      log.push(`add ${person ? `the passport of ${person.name}` : 'somebody'} in the list`)
      await call('hide')
      world.opened = ''
      world.page = phone.page
      world.passport = { ...REST, ...person }
      const { addByHand, addByPassport } = useTravelerEntry(async () => true)
      await (person ? addByPassport() : addByHand())
      await close()
      await open(Object.fromEntries(new URLSearchParams(world.opened.split('?')[1])))
      if (card().form.name === person?.name) note({})
    },
    async reload() {
      log.push('reload')
      // The phone closes the app without telling it.
      await settle()
      const { form: before, open: page } = card()
      const isNext = page.card.value.updatedAt === 0
      await open(phone.page!.query, true)
      // The other phone may have changed what a person entered, and nothing else.
      const { name, passportNo } = card().form
      expect({ name, passportNo }, 'after the reload').toEqual({ name: before.name, passportNo: before.passportNo })
      if (isNext && before.email) expect(card().form, 'the next person has').toEqual(before)
    },
    async reopen() {
      log.push('close the page, and open it again')
      const { query } = phone.page!
      await close()
      await open(query)
    },
    async blank() {
      log.push('open a shared blank form')
      await close()
      await open({ new: '1' })
    },
    async line() {
      phone.isOnline = !phone.isOnline
      log.push(phone.isOnline ? 'the line is back' : 'the line is cut')
    },
    async phone() {
      log.push('the other phone')
      await take(other())
    },
    async sign() {
      log.push('sign out')
      const here = phone
      await signInAs('anonymous')
      if (pick([true, false])) {
        await steps.phone()
        await steps.turn()
        await steps.enter()
        await steps.phone()
      }
      if (here === phone && pick([true, false])) {
        await steps.scan()
        await steps.enter()
      }
      log.push('sign in')
      const { name } = card().form
      await signInAs('u1')
      if (name) expect(card().form.name, 'who was a guest goes on with').toBe(name)
    },
  }
  const names = Object.keys(steps) as (keyof typeof steps)[]
  const often = ['enter', 'enter', 'enter', 'name', 'name', 'scan'] as const

  function check(isSettled = false) {
    const there = listed()
    const people = there.map(({ form }) => form.name)
    expect(people, 'somebody is there twice').toHaveLength(new Set(people).size)
    if (!isSettled) return
    expect([...people].sort()).toEqual([...wanted.keys()].sort())
    for (const { form } of there) {
      const entered = wanted.get(form.name)!
      expect(
        Object.keys(entered).map(field => [field, form[field as keyof MdacForm]].join('=')),
        `${form.name} has`,
      ).toEqual(Object.entries(entered).map(each => each.join('=')))
    }
  }

  await open()
  for (let step = 0; step < 14; step++) {
    await steps[pick([...names, ...often])]()
    await settle()
    check()
  }
  log.push('both phones open the card again')
  for (const each of [...phones, ...phones]) {
    each.isOnline = true
    if (each !== phone) await take(each)
    await close()
    await open()
  }
  for (const each of phones) {
    if (each !== phone) await take(each)
    check(true)
  }
}

const first = Number(process.env.SEED ?? 1)
const count = Number(process.env.WALKS ?? (process.env.SEED ? 1 : 60))

test('a family’s cards are as it has left them, whatever it does', { timeout: 600_000 }, async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.useFakeTimers({ now: new Date('2026-12-30T04:00:00Z') })
  const failures: string[] = []
  for (let seed = first; seed < first + count; seed++) {
    const log: string[] = []
    await walk(seed, log).catch((error: Error) => failures.push([`SEED=${seed} ${error.message}`, ...log].join('\n  ')))
    vi.clearAllTimers()
  }
  vi.useRealTimers()
  // The shortest tells most.
  failures.sort((a, b) => a.length - b.length)
  expect(`${failures.length} of ${count} walks fail. ${failures[0] ?? ''}`).toMatch(/^0 /)
})
