/*
 * Drives the library's cache through a fake server and fake timers, and counts requests or
 * compares names to see where a list came from. The cases follow its life: shared and kept for
 * half an hour, kept on when the server fails, and dropped after a change.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { noNetwork, requests, setServer } from '@/phone/testing/http'
import {
  approveTeachingMaterialReview,
  clearTeachingMaterialTemplateCache,
  fetchTeachingMaterialTemplates,
} from './template-library'

vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/session/auth-request', () => import('@/session/testing/auth-request'))
vi.stubGlobal('location', { origin: 'http://app.test' })

const answer = (text: string) => ({ data: { list: [{ text, levels: [{}] }] } })
const names = async (options?: { force: boolean }) =>
  (await fetchTeachingMaterialTemplates(options)).map(template => template.text)

// The cache lives in the module and would otherwise carry over from one test to the next.
beforeEach(() => {
  vi.useFakeTimers()
  clearTeachingMaterialTemplateCache()
})

describe('the template library', () => {
  it('is asked for once in half an hour, whoever needs it', async () => {
    setServer(() => answer('A'))
    expect(await Promise.all([names(), names()])).toEqual([['A'], ['A']])
    await names()
    expect(requests).toHaveLength(1)
    await names({ force: true })
    vi.advanceTimersByTime(31 * 60 * 1000)
    await names()
    // One request for the first three calls, one for the forced call, and one after 31 minutes.
    expect(requests).toHaveLength(3)
  })

  it('stays without network, and is asked for again', async () => {
    setServer(noNetwork)
    expect(await names()).toEqual([])
    setServer(() => answer('A'))
    // The failure before left no list behind, so this call asks at once, without any time passing.
    expect(await names()).toEqual(['A'])
    vi.advanceTimersByTime(31 * 60 * 1000)
    setServer(() => ({ status: 500 }))
    expect(await names()).toEqual(['A'])
    // What the sign-in page of a hotel's network answers.
    setServer(() => ({ data: '<html>' }))
    expect(await names()).toEqual(['A'])
  })

  it('forgets what was asked for before a change', async () => {
    // Holds the resolver of the pending request, so that the test decides when the old answer
    // arrives.
    let send = (_: ReturnType<typeof answer>) => {}
    setServer(() => new Promise(resolve => (send = resolve)))
    const before = names()
    await approveTeachingMaterialReview(1)
    const sendOld = send
    setServer(() => answer('new'))
    expect(await names()).toEqual(['new'])
    // The old answer comes last, when the new list is already cached, and must not replace it.
    sendOld(answer('old'))
    await before
    expect(await names()).toEqual(['new'])
  })
})
