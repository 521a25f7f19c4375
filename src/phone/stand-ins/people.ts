/** The people who can sign in on a simulated phone, and the tokens that name them. */
import type { SignInProvider } from '../identity/sign-in'

export interface TestPerson {
  id: string
  name: string
  fullName: { familyName: string; givenName: string }
  phone: string
  carrier: '移动' | '联通' | '电信'
  email: string
}

/** The first one has an account among the demo content of the local server, the others are new to it. */
export const TEST_PEOPLE: readonly [TestPerson, ...TestPerson[]] = [
  {
    id: 'lin-xiaowen',
    name: '林晓雯',
    fullName: { familyName: '林', givenName: '晓雯' },
    phone: '13800010001',
    carrier: '移动',
    email: 'lin.xiaowen@example.com',
  },
  {
    id: 'wang-qiang',
    name: '王强',
    fullName: { familyName: '王', givenName: '强' },
    phone: '13000020002',
    carrier: '联通',
    email: 'wang.qiang@example.com',
  },
  {
    id: 'mei-tan',
    name: 'Mei Tan',
    fullName: { familyName: 'Tan', givenName: 'Mei' },
    phone: '19900030003',
    carrier: '电信',
    email: 'mei.tan@example.com',
  },
]

export function findTestPerson(id: string): TestPerson {
  return TEST_PEOPLE.find(person => person.id === id) ?? TEST_PEOPLE[0]
}

export function maskedPhone({ phone }: TestPerson): string {
  return `${phone.slice(0, 3)}****${phone.slice(-4)}`
}

/** Carriers speak Chinese in every language of the phone. */
export function carrierSlogan({ carrier }: TestPerson): string {
  return `中国${carrier}提供认证服务`
}

/**
 * A text in the form of a JWT that nobody has signed, so only a server for development may accept it.
 * Its payload names the issuer "simulated-phone", the provider as `aud` and the person.
 */
export function testToken(provider: SignInProvider, person: TestPerson, secondsToLive = 600): string {
  const now = Math.floor(Date.now() / 1000)
  const { id, name, phone, email } = person
  const known = { carrier: { phone }, weixin: { name }, apple: { email } }[provider]
  const payload = { iss: 'simulated-phone', aud: provider, sub: id, iat: now, exp: now + secondsToLive, ...known }
  return [base64Url({ alg: 'none', typ: 'JWT' }), base64Url(payload), 'simulated'].join('.')
}

function base64Url(value: unknown): string {
  const bytes = new TextEncoder().encode(JSON.stringify(value))
  return btoa(String.fromCharCode(...bytes))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replaceAll('=', '')
}
