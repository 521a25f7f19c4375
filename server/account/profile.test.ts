import { expect, test } from 'vitest'
import { formOf, openTestServer } from '../core/test-server'

const { api, services, as } = await openTestServer()
const parent = as('parent')
const jpeg = Buffer.concat([Buffer.from([0xff, 0xd8, 0xff, 0xdb, 0, 102]), Buffer.alloc(100)])
const png = Buffer.from('\x89PNG\r\n\x1a\n', 'latin1')

async function patch(payload: object) {
  const answer = await api.inject({ method: 'PATCH', url: '/user/profile', headers: parent, payload })
  return answer.json().user ?? answer.json().error
}

async function upload(path: string, content: Buffer) {
  const { headers, ...form } = await formOf(content, {}, 'picture.html')
  return api.inject({ ...form, url: `/user/${path}/upload`, headers: { ...headers, ...parent } })
}

test('a profile takes what fits, keeps what is left out, and changes a name only so often', async () => {
  expect(
    await patch({ childNameEn: ' Siqi ', lunchOrdered: false, classStartTime: '09:00', city: null }),
  ).toMatchObject({
    childNameEn: 'Siqi',
    childNameZh: '陈思齐',
    lunchOrdered: false,
    city: null,
    nickName: '林晓雯',
  })
  const refused = [
    [{ nickName: ' ' }, 'INVALID_NICKNAME'],
    [{ nickName: '名'.repeat(17) }, 'INVALID_NICKNAME'],
    [{ email: 'a@b' }, 'INVALID_EMAIL'],
    [{ childGender: 'x' }, 'INVALID_INPUT'],
    [{ classEndTime: '24:00' }, 'INVALID_INPUT'],
  ] as const
  for (const [change, error] of refused) expect(await patch(change), JSON.stringify(change)).toBe(error)
  expect((await patch({ role: 'admin', uid: 5, phone: '1' })).role).toBe('user')

  for (const name of ['名'.repeat(16), 'b', 'c', 'd', 'e'])
    expect((await patch({ nickName: name })).nickName).toBe(name)
  expect(await patch({ nickName: 'f' })).toBe('PROFILE_CHANGE_LIMIT')
  expect((await patch({ nickName: 'e' })).profileChangeQuota).toMatchObject({
    nickname: { enabled: true, allowed: false, windowDays: 30, maxCount: 5 },
    email: { allowed: true },
  })
})

test('pictures are known by what they hold, and a passport is for its owner only', async () => {
  expect((await upload('avatar', Buffer.from('<script>alert(1)</script>'))).json().error).toBe('NOT_AN_IMAGE')
  const { avatarUrl } = (await upload('avatar', jpeg)).json().user
  expect(avatarUrl.key).toMatch(/^avatars\/[\w-]+\.jpg$/)
  expect((await upload('avatar', jpeg)).json().user.avatarUrl.key).toBe(avatarUrl.key)
  expect((await upload('avatar', png)).json().user.avatarUrl.key).toMatch(/\.png$/)
  expect(services.media.updatedAt(avatarUrl.key)).toBe(0)

  expect((await upload('passport', jpeg)).json().user).toMatchObject({
    hasGuardianPassport: true,
    guardianPassportProxyPath: '/user/passport/file',
  })
  const file = await api.inject({ url: '/user/passport/file', headers: parent })
  expect([file.headers['content-type'], file.headers['cache-control']]).toEqual(['image/jpeg', 'no-store'])
  expect(file.rawPayload).toEqual(jpeg)
  expect((await api.inject('/user/passport/file')).statusCode).toBe(401)
  expect((await api.inject({ url: '/user/passport/file', headers: as('admin') })).statusCode).toBe(404)
  expect(JSON.stringify((await api.inject({ url: '/user/me', headers: parent })).json())).not.toContain('private/')
  const sign = () => services.media.sign('private/passports/any.jpg', {} as Parameters<typeof services.media.sign>[1])
  expect(sign).toThrow('no access')
})
