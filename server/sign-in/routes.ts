import { endSession, renewTokens, signInWithPassword } from '@/model/sign-in/calls'
import { findByPassword, passwordInput } from '../account/credentials'
import { accountPhoneOf, phoneInput } from '../account/phone-numbers'
import { Users } from '../account/records'
import { accessTokenOf, accountDeleted, deviceOf, openToAnyone } from '../core/access'
import { on } from '../core/calls'
import { flag, optional, readInput, text } from '../core/input'
import { ApiProblem } from '../core/problem'
import type { Routes } from '../core/services'
import { sessionUserOf } from './session-user'
import { signIn } from './sign-in'

const routes: Routes = (app, services) => {
  const { db, sessions, notices } = services
  const users = db.collection(Users)

  on(app, signInWithPassword, openToAnyone, async request => {
    const { password, ...phone } = readInput(request.body, { ...phoneInput, password: passwordInput })
    const user = await findByPassword(services, accountPhoneOf(phone), password, request)
    if (!user) {
      throw new ApiProblem(401, 'WRONG_PASSWORD', ['手机号或密码不正确', 'The phone number or password is not right'])
    }
    return signIn(services, user, request)
  })

  on(app, renewTokens, openToAnyone, async request => {
    const { refreshToken } = readInput(request.body, { refreshToken: text({ min: 1 }) })
    const { uid, ...tokens } = sessions.refresh(refreshToken, deviceOf(request))
    const user = users.get(uid)
    if (!user) throw accountDeleted()
    return { ...tokens, user: sessionUserOf(db, user) }
  })

  /** After a soft sign-out the phone keeps its tokens, to come back without a password. */
  on(app, endSession, openToAnyone, async request => {
    const { softSignOut, refreshToken } = readInput(request.body, {
      softSignOut: optional(flag()),
      refreshToken: optional(text()),
    })
    const id = sessions.idOf({ accessToken: accessTokenOf(request), refreshToken: refreshToken ?? '' })
    if (id) notices.forgetPhone(id)
    if (id && !softSignOut) sessions.end(id)
    return { ok: true }
  })
}

export default routes
