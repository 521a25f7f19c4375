import { beforeEach, expect, test, vi } from 'vitest'
import { onPush, setAutomaticNotices, type PushEvent } from './notifications'

const phone = vi.hoisted(() => ({ inFront: false, deliver: (_text: string) => {}, lines: 0 }))

vi.mock('./app-state', () => ({ isAppInFront: () => phone.inFront }))
vi.mock('../stand-ins/push-line', () => ({
  openPushLine(_id: string, onMessage: (text: string) => void) {
    phone.lines++
    phone.deliver = onMessage
    return () => phone.lines--
  },
}))

const shown: FakeNotification[] = []

class FakeNotification {
  static permission = 'granted'
  onclick = () => {}
  constructor(readonly title: string) {
    shown.push(this)
  }
  close() {}
}

beforeEach(() => {
  vi.stubGlobal('window', { Notification: FakeNotification, focus() {} })
  vi.stubGlobal('Notification', FakeNotification)
  shown.length = 0
})

test('the phone shows a push by itself only while the app is in the back, and the app then hears of the tap', () => {
  const heard: PushEvent[] = []
  const stop = onPush(event => heard.push(event))
  const message = { title: '审核通过', content: '您的机构已上线' }
  const push = () => phone.deliver(JSON.stringify(message))

  push()
  expect([shown.length, heard.length]).toEqual([1, 0])
  shown[0]!.onclick()
  expect(heard).toEqual([{ type: 'click', data: message }])

  phone.inFront = true
  push()
  phone.inFront = false
  setAutomaticNotices(false)
  push()
  setAutomaticNotices(true)
  phone.deliver('{"payload":{"type":"force_logout"}}')
  expect(shown.length).toBe(1)
  expect(heard.slice(1).map(event => event.type)).toEqual(['receive', 'receive', 'receive'])
  stop()
})

test('the line to the server stands as long as anybody listens', () => {
  const stops = [onPush(() => {}), onPush(() => {})]
  expect(phone.lines).toBe(1)
  stops[0]!()
  stops[0]!()
  expect(phone.lines).toBe(1)
  stops[1]!()
  expect(phone.lines).toBe(0)
})
