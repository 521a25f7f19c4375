/*
 * Checks that an answer arriving late can't remove a different account from the one it was asked
 * for. The fake server holds each request until the test lets it go, so the card can change in
 * between.
 */
import { expect, test, vi } from 'vitest'
import { shallowRef } from 'vue'
import { setServer } from '@/phone/testing/http'
import type { AccountCard } from './use-remembered-accounts'
import { useRemovalChecks } from './use-removal-checks'

// The composable runs outside a component here, so there is no unmounting to hook into.
vi.mock('vue', async original => ({ ...(await original<object>()), onUnmounted: () => {} }))
vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/pages', () => import('@/phone/testing/pages'))
vi.mock('@/phone/layers/feedback', () => ({ showToast: () => {} }))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/phone/device/web-view', () => ({}))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))

const cardOf = (phone: string) => ({ account: phone, number: { countryCode: 'CN', phone } }) as AccountCard

test('a check lets go the account that it was made for, and no other', async () => {
  let answer = () => {}
  setServer(async () => {
    // Each request puts its own resolver into `answer`, so calling it releases the latest one.
    await new Promise<void>(resolve => (answer = resolve))
    return {}
  })
  const card = shallowRef<AccountCard | null>(cardOf('13800010001'))
  const onPassed = vi.fn()
  const { checkTyped } = useRemovalChecks(card, onPassed)
  const checking = checkTyped()
  // The sheet turns to another account while the first check is still waiting.
  card.value = cardOf('13800010002')
  answer()
  await checking
  expect(onPassed).not.toHaveBeenCalled()
  // The same steps with an unchanged card do pass, so the silence above came from the switch.
  const next = checkTyped()
  answer()
  await next
  expect(onPassed).toHaveBeenCalledOnce()
})
