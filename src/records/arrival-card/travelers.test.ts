import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { MdacCloudTraveler } from '@/model/arrival-card/answers'
import { blankMdacForm, type MdacForm } from '@/model/arrival-card/form'
import { getActiveProfile } from '@/model/arrival-card/profiles'
import { storage } from '@/phone/storage/storage'
import { noNetwork, requests, setServer } from '@/phone/testing/http'
import { flushMdacTravelersOnResume } from './cloud-flush'
import {
  collectLocalTravelersForCloud,
  markTravelersSent,
  pushLocalMdacTravelersToCloud,
  refreshMdacTravelers,
} from './cloud-sync'
import { loadMdacPendingSubmit, saveMdacPendingSubmit } from './drafts'
import { declineGuestTravelers, guestTravelersFor, takeOverGuestTravelers } from './guest-travelers'
import { changeCard, deleteMdacProfile, listBegunCard } from './profile-changes'
import { deletedTravelerIds, loadMdacProfilesStore, migrateDraftToProfiles, newMdacProfile } from './profile-store'

const signedIn = vi.hoisted(() => ({ as: 'u1' }))
vi.mock('@/session/session-store', async original => ({
  ...(await original<object>()),
  getUserOwnerKey: () => signedIn.as,
  getCurrentUser: () => (signedIn.as === 'anonymous' ? null : {}),
}))
vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/pages', () => import('@/phone/testing/pages'))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))

const person = (name: string, fields: Partial<MdacForm> = {}) => ({ ...blankMdacForm(), name, ...fields })
const stored = (owner = 'u1') => loadMdacProfilesStore(owner).profiles
const add = (form: MdacForm, begins = blankMdacForm()) => changeCard(newMdacProfile(begins), form)
const edit = (form: MdacForm) => changeCard(getActiveProfile(loadMdacProfilesStore())!, form)
const settle = () => vi.advanceTimersByTimeAsync(2000)

const onServer = new Map<string, MdacCloudTraveler>()
/** Runs while a request is under way. */
let meanwhile: (method: string) => unknown

function putOnServer(id: string, form: MdacForm, source = 'self'): void {
  onServer.set(id, {
    id,
    profileKey: id,
    label: '',
    form: { ...form, _fieldUpdatedAt: {} },
    updatedAt: 5 + onServer.size,
    source,
  })
}

beforeEach(() => {
  vi.useFakeTimers({ now: 1_000_000 })
  signedIn.as = 'u1'
  for (const key of storage.keys()) storage.remove(key)
  onServer.clear()
  meanwhile = () => {}
  setServer(({ method = '', path, data }) => {
    meanwhile(method)
    if (method === 'DELETE') onServer.delete(path.split('/').at(-1)!)
    for (const sent of (data as { travelers?: MdacCloudTraveler[] }).travelers ?? [])
      onServer.set(sent.id, { ...sent, source: 'self' })
    return { data: { travelers: [...onServer.values()] } }
  })
})
afterEach(() => void vi.clearAllTimers())

test('a burst of edits costs one push, and an unchanged form none', async () => {
  add(person('A'))
  for (const name of ['AN', 'ANN']) edit(person(name))
  await settle()
  edit(person('ANN'))
  await settle()
  expect(requests).toHaveLength(1)
  expect(stored()).toMatchObject([{ label: 'ANN', dirty: false, cloud: true }])
})

test('the same passport entered twice becomes one traveler, under the id that the server knows', async () => {
  const { id } = add(person('ANN', { passportNo: 'E1', dob: '1990-01-02' }))
  await settle()
  add(person('ANN LEE', { passportNo: ' e1' }))
  await settle()
  expect(stored()).toMatchObject([{ id, form: { name: 'ANN LEE', dob: '1990-01-02' } }])
  expect([...onServer.keys()]).toEqual([id])
})

test('what is typed or emptied during a push is sent too', async () => {
  add(person('ANN', { address2: 'UNIT 5' }))
  meanwhile = () => edit(person('ANN', { flightNo: 'MH1' }))
  await settle()
  expect([...onServer.values(), ...stored()]).toMatchObject(Array(2).fill({ form: { address2: '', flightNo: 'MH1' } }))
})

test('an edit that could not be sent outlives the list of the server, which still removes others', async () => {
  putOnServer('a', person('ANN', { flightNo: 'OLD' }))
  putOnServer('b', person('BEN'))
  await refreshMdacTravelers('u1')
  edit(person('ANN', { flightNo: 'NEW' }))
  onServer.delete('b')
  meanwhile = method => method === 'PUT' && noNetwork()
  await refreshMdacTravelers('u1')
  expect(stored()).toMatchObject([{ id: 'a', dirty: true, form: { flightNo: 'NEW' } }])
})

test('a person cleared from a card stays cleared, on the server and on a second phone', async () => {
  const ann = person('ANN', { passportNo: 'E1', email: 'ann@x.cn', flightNo: 'MH1' })
  for (const owner of ['u1', 'u2']) {
    signedIn.as = owner
    putOnServer('a', ann)
    await refreshMdacTravelers(owner)
  }
  signedIn.as = 'u1'
  edit(person('', { mobile: '13800138000', flightNo: 'MH1' }))
  meanwhile = method => method === 'PUT' && noNetwork()
  await refreshMdacTravelers('u1')
  const cleared = { name: '', passportNo: '', email: '', mobile: '13800138000', flightNo: 'MH1' }
  expect(stored()).toMatchObject([{ dirty: true, form: cleared }])

  meanwhile = () => {}
  await refreshMdacTravelers('u1')
  expect(stored()).toMatchObject([{ dirty: false, form: cleared }])
  signedIn.as = 'u2'
  await refreshMdacTravelers('u2')
  expect(stored('u2')).toMatchObject([{ dirty: false, form: cleared }])
})

test('somebody whom a friend has entered again stays one person, on every phone of the family', async () => {
  const trip = { passportNo: 'E1', dob: '1990-01-02', flightNo: 'MH1' }
  putOnServer('own', person('ANN', { ...trip, address2: 'UNIT 5' }))
  const onPhone = async (owner: string, change?: Partial<MdacForm>) => {
    signedIn.as = owner
    await refreshMdacTravelers(owner)
    if (change) edit({ ...stored(owner)[0]!.form, ...change })
    await settle()
    await refreshMdacTravelers(owner)
    return stored(owner).map(({ form }) => [form.passportNo, form.flightNo, form.address2].join())
  }
  await onPhone('u1')
  putOnServer('invited', person('ANN', { ...trip, flightNo: 'MH2' }), 'invite')
  expect(await onPhone('u2')).toEqual(['E1,MH2,UNIT 5'])
  expect(await onPhone('u1', { flightNo: '' })).toEqual(['E1,,UNIT 5'])
  expect(await onPhone('u2', { passportNo: 'E2' })).toEqual(['E2,,UNIT 5'])
  expect([await onPhone('u1'), await onPhone('u3')]).toEqual(Array(2).fill(['E2,,UNIT 5']))
  expect(onServer.size).toBe(1)
})

test('what a friend has filled in replaces what the app has suggested, also where a server knows no times', async () => {
  add(person('ANN', { passportNo: 'E1', lastPort: 'CHN' }), person('', { lastPort: 'CHN' }))
  await settle()
  putOnServer('invited', person('ANN', { passportNo: 'E1', lastPort: 'SGP' }), 'invite')
  await refreshMdacTravelers('u1')
  expect(stored()).toMatchObject([{ form: { lastPort: 'SGP' } }])
})

test('what a friend shares of somebody in the list goes again, and leaves them there', async () => {
  putOnServer('own', person('ANN', { passportNo: 'E1' }))
  await refreshMdacTravelers('u1')
  putOnServer('shared', person('ANN', { passportNo: 'E1', flightNo: 'MH1' }), 'friend_prefill')
  onServer.get('shared')!.expiresAt = '2026-01-08T00:00:00Z'
  await refreshMdacTravelers('u1')
  onServer.delete('shared')
  await refreshMdacTravelers('u1')
  expect(stored()).toMatchObject([{ id: 'own', expiresAt: null, form: { flightNo: 'MH1' } }])
})

test("a guest's travelers join an account once it agrees, and leave the phone's guests", () => {
  add(person('ANN', { passportNo: 'E1', travelMode: 'LAND', lastPort: 'SGP' }))
  signedIn.as = 'anonymous'
  const suggested = { travelMode: 'AIR', lastPort: 'CHN' }
  add(person('ANN', { passportNo: 'E1', mobile: '13800138000', ...suggested }), person('', suggested))
  signedIn.as = 'u1'
  const guests = guestTravelersFor('u1')
  declineGuestTravelers(guests, 'u2')
  expect([guestTravelersFor('u1').length, guestTravelersFor('u2').length]).toEqual([1, 0])
  takeOverGuestTravelers(guests, 'u1')
  expect(guestTravelersFor('u1')).toEqual([])
  expect(stored()).toMatchObject([{ form: { mobile: '13800138000', travelMode: 'LAND', lastPort: 'SGP' } }])
})

test("a guest's card that an account has taken along already brings nothing older back", () => {
  signedIn.as = 'anonymous'
  const card = add(person('ANN', { passportNo: 'E1', email: 'typo@x.cn' }))
  vi.advanceTimersByTime(1000)
  signedIn.as = 'u1'
  const corrected = { email: 'ann@x.cn', flightNo: 'MH1' }
  changeCard(card, { ...card.form, ...corrected })
  takeOverGuestTravelers(guestTravelersFor('u1'), 'u1')
  expect(stored()).toMatchObject([{ id: card.id, form: corrected }])
})

test('a deleted traveler stays deleted while the server still lists them, under any of their keys', async () => {
  putOnServer('own', person('ANN', { passportNo: 'E1' }))
  putOnServer('invited', person('ANN', { passportNo: 'E1' }), 'invite')
  await refreshMdacTravelers('u1')
  meanwhile = method => method === 'DELETE' && noNetwork()
  deleteMdacProfile(stored()[0]!.id)
  await refreshMdacTravelers('u1')
  expect(stored()).toEqual([])
  meanwhile = () => {}
  await pushLocalMdacTravelersToCloud()
  expect(onServer.size).toBe(0)
})

test('whom another phone has deleted goes when this one comes back to the front, also while its last flush is answered', async () => {
  for (const name of ['ANN', 'BEN']) putOnServer(name, person(name))
  await refreshMdacTravelers('u1')
  onServer.delete('ANN')
  meanwhile = () => markTravelersSent(collectLocalTravelersForCloud('u1'), 'u1')
  await refreshMdacTravelers('u1')
  expect(stored()).toMatchObject([{ id: 'BEN' }])
})

test('a deletion that the server refuses holds up no other, and one of a traveler whom it lacks is done', async () => {
  for (const name of ['ANN', 'BEN', 'CAT']) putOnServer(name, person(name))
  await refreshMdacTravelers('u1')
  const lastPart = (path: string) => path.split('/').at(-1)!
  setServer(({ path }) => ({ status: { ANN: 404, BEN: 403 }[lastPart(path)] }))
  for (const { id } of stored()) deleteMdacProfile(id)
  await settle()
  expect(deletedTravelerIds.read('u1')).toEqual(['BEN'])
})

test('the draft becomes the first traveler, but does not bring back one whom another phone has deleted', async () => {
  storage.set('mdac_form_draft_v1_u1', person('ANN'))
  await refreshMdacTravelers('u1')
  expect(onServer.size).toBe(1)
  onServer.clear()
  await refreshMdacTravelers('u1')
  expect(migrateDraftToProfiles().profiles).toEqual([])
})

test('a form that an earlier version has left fills gaps, and changes nothing that was entered since', () => {
  add(person('ANN', { flightNo: 'NEW' }))
  storage.set('mdac_unfinished_form_v1_u1', person('ANN', { flightNo: 'OLD', email: 'ann@x.cn' }))
  listBegunCard()
  expect(stored()).toMatchObject([{ form: { flightNo: 'NEW', email: 'ann@x.cn' } }])
})

test('a server that cannot be reached is told apart from an empty list', async () => {
  expect(await refreshMdacTravelers('u1')).toBe(true)
  meanwhile = noNetwork
  expect(await refreshMdacTravelers('u1')).toBe(false)
})

test('a server that has lost its list, and sends none after a push, takes nobody off the phone', async () => {
  add(person('ANN'))
  await settle()
  setServer(({ method }) => ({ data: method === 'PUT' ? {} : [] }))
  await refreshMdacTravelers('u1', { trustsEmptyList: false })
  expect(stored()).toMatchObject([{ label: 'ANN' }])
})

test('after a change of account nothing is sent and nothing is taken over', async () => {
  add(person('ANN'))
  signedIn.as = 'anonymous'
  add(person('GUEST'))
  signedIn.as = 'u2'
  await settle()
  expect(requests).toEqual([])

  putOnServer('b', person('BEN'))
  meanwhile = () => (signedIn.as = 'u1')
  await refreshMdacTravelers('u2')
  expect([stored('u1'), stored('u2')]).toMatchObject([[{ label: 'ANN', dirty: true }], []])
})

test('the repeats of a flush leave out a traveler who was edited since', async () => {
  add(person('ANN'))
  vi.clearAllTimers()
  await flushMdacTravelersOnResume()
  edit(person('ANNA'))
  await settle()
  expect([...onServer.values()]).toMatchObject([{ label: 'ANNA' }])
})

test("a waiting form is nobody else's, and a failed write leaves none", () => {
  saveMdacPendingSubmit(person('ANN'))
  storage.set('mdac_pending_submit_v1_u2', storage.get('mdac_pending_submit_v1_u1'))
  expect([loadMdacPendingSubmit()?.name, loadMdacPendingSubmit('u2')]).toEqual(['ANN', null])
  vi.spyOn(storage, 'set').mockReturnValueOnce(false)
  expect([saveMdacPendingSubmit(person('BEN')), loadMdacPendingSubmit()]).toEqual([false, null])
})
