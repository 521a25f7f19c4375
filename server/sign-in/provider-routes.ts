import { signInWithAppleToken, signInWithCarrierToken, signInWithWeixinCode } from '@/model/sign-in/calls'
import { openToAnyone } from '../core/access'
import type { FastifyRequest } from 'fastify'
import { firstText, toRecord } from '@/base/fields'
import { accountPhoneOf } from '../account/phone-numbers'
import { Identities, Users, type Identity } from '../account/records'
import { on } from '../core/calls'
import { isDevelopmentCall } from '../core/web/development'
import { oneOf, readInput, text } from '../core/input'
import { ApiProblem } from '../core/problem'
import type { Routes } from '../core/services'
import { readSimulatedToken, type Provider, type Vouched } from './provider-tokens'
import { openAccount, signIn, signInByPhone } from './sign-in'

const tokenInput = text({ min: 1, max: 8000 })

const routes: Routes = (app, services) => {
  const { db, development } = services

  /** This server has no contract with any provider, so it only knows the people of the simulated phone. */
  function readToken(provider: Provider, token: string, request: FastifyRequest): Vouched {
    if (!isDevelopmentCall(development, request)) throw notConfigured[provider]
    const answer = readSimulatedToken(db, provider, token)
    if (typeof answer !== 'string') return answer
    throw answer === 'expired' && provider === 'apple' ? appleTokenExpired : refused[provider]
  }

  function signInPerson(
    provider: Identity['provider'],
    { subject, email }: Vouched,
    name: string,
    request: FastifyRequest,
  ) {
    const identities = db.collection(Identities)
    const known = db.collection(Users).get(identities.first({ provider, subject })?.uid ?? 0)
    if (known) return signIn(services, known, request)
    const user = openAccount(db, request, { nickName: name.slice(0, 16), email })
    identities.insert({ provider, subject, uid: user.id })
    return signIn(services, user, request)
  }

  on(app, signInWithCarrierToken, openToAnyone, async request => {
    const { openid, access_token } = readInput(request.body, { openid: tokenInput, access_token: tokenInput })
    const { subject, phone } = readToken('carrier', access_token, request)
    if (subject !== openid) throw refused.carrier
    return signInByPhone(services, accountPhoneOf({ phone }), 'univerify', request)
  })

  on(app, signInWithWeixinCode, openToAnyone, async request => {
    const { code } = readInput(request.body, { code: tokenInput, client: oneOf(['app']) })
    const person = readToken('weixin', code, request)
    return signInPerson('weixin', person, person.name || '微信用户', request)
  })

  /** Apple tells the name only to the phone, and only at the first sign-in. */
  on(app, signInWithAppleToken, openToAnyone, async request => {
    const { identityToken, fullName } = readInput(request.body, { identityToken: tokenInput, fullName: toRecord })
    return signInPerson('apple', readToken('apple', identityToken, request), writtenName(fullName), request)
  })
}

function writtenName(fullName: unknown): string {
  const [family, given] = [firstText(fullName, 'familyName'), firstText(fullName, 'givenName')]
  return /\p{Script=Han}/u.test(family) ? family + given : `${given} ${family}`.trim()
}

const notConfigured: Readonly<Record<Provider, ApiProblem>> = {
  carrier: new ApiProblem(400, 'UNIVERIFY_NOT_CONFIGURED', [
    '服务端未开通本机号一键登录',
    'This server has no sign-in by the carrier',
  ]),
  weixin: new ApiProblem(400, 'WX_APP_NOT_CONFIGURED', ['服务端未配置微信登录', 'This server has no WeChat sign-in']),
  apple: new ApiProblem(400, 'APPLE_NOT_CONFIGURED', ['服务端未配置 Apple 登录', 'This server has no Apple sign-in']),
}

const refused: Readonly<Record<Provider, ApiProblem>> = {
  carrier: new ApiProblem(401, 'UNIVERIFY_REFUSED', [
    '一键登录凭证已失效，请重试',
    'The carrier did not confirm your number. Please try again',
  ]),
  weixin: new ApiProblem(401, 'WX_CODE_INVALID', [
    '微信授权已失效，请重试',
    'The WeChat authorization has expired. Please try again',
  ]),
  apple: new ApiProblem(401, 'APPLE_TOKEN_STALE', [
    'Apple 登录凭证无效，请重新授权',
    'Apple did not confirm your sign-in. Please try again',
  ]),
}

const appleTokenExpired = new ApiProblem(401, 'APPLE_TOKEN_EXPIRED', [
  'Apple 登录凭证已过期，请重新授权',
  'The Apple sign-in has expired. Please try again',
])

export default routes
