/*
 * Checks that `onPushAbout` passes on pushes of one kind and falls silent when its effect scope
 * stops.
 */
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { appEventBus } from '@/base/event-bus'
import { onPushAbout } from './on-push-about'

test('a page hears of the pushes of its kind, for as long as it is there', () => {
  const push = (type: string) =>
    appEventBus.emit('PUSH_MESSAGE_RECEIVED', { eventType: 'receive', data: { payload: JSON.stringify({ type }) } })
  const listener = vi.fn()
  const page = effectScope()
  // `onScopeDispose` needs an active scope, and this one lets `page.stop()` remove the listener.
  page.run(() => onPushAbout('user_review_audit', listener))
  push('cs')
  expect(listener).not.toHaveBeenCalled()
  push('user_review_audit')
  page.stop()
  push('user_review_audit')
  expect(listener).toHaveBeenCalledOnce()
})
