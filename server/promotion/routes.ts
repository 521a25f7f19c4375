/** Who has brought a customer. */
import type { AffiliateAttributionAnswer, AffiliateBindAnswer } from '@/model/promotion/affiliate-answers'
import { bindToPromoter, confirmPromoter, readAttribution } from '@/model/promotion/calls'
import { isPhoneProven } from '../account/account-states'
import type { User } from '../account/records'
import { requireUser } from '../core/access'
import { on } from '../core/calls'
import type { Stored } from '../core/documents'
import { readInput, text } from '../core/input'
import { DAY_MS } from '../core/limits'
import { ApiProblem, textFor } from '../core/problem'
import type { Routes } from '../core/services'
import { attributionView } from './attribution'
import { AffiliateAgents, AffiliateAttributions, AffiliateSettings } from './records'

const routes: Routes = (app, { db, deletion }) => {
  const agents = db.collection(AffiliateAgents)
  const attributions = db.collection(AffiliateAttributions)

  // An attribution lies under the uid of the customer, so this delete by id drops who has brought
  // the user. It doesn't touch customers whom the same user has brought as an agent.
  deletion.endTiesBy(uid => attributions.delete({ id: uid }))

  const bindWindowDays = () => db.read(AffiliateSettings).bindWindowDays

  // Reads the attribution anew, so it has to be called after a write: confirm() relies on this to
  // answer with the status that it has just set.
  function answerFor(user: Stored<User>) {
    const attribution = attributions.get(user.id)
    return {
      attribution: attribution ? attributionView(db, attribution) : null,
      phoneVerified: isPhoneProven(user),
      settings: { bindWindowDays: bindWindowDays() },
    } satisfies AffiliateAttributionAnswer
  }

  on(app, readAttribution, async request => answerFor(requireUser(request)))

  /** The first code keeps a customer as long as the window is open. */
  on(app, bindToPromoter, async request => {
    const user = requireUser(request)
    const { agentCode, source } = readInput(request.body, { agentCode: text({ max: 40 }), source: text({ max: 40 }) })
    // Letters must already be capital: 'ABC123' passes, 'abc123' is refused and not converted. The
    // check also keeps the empty code, which agents carry until they are approved, out of the
    // lookup below.
    if (!/^[A-Z\d]{6,16}$/.test(agentCode)) throw invalidCode
    const agent = agents.first({ agentCode })
    if (agent?.status !== 'active') throw agentNotFound
    if (agent.userUid === user.id) throw ownCode

    const current = attributions.get(user.id)
    // While the attribution is locked, the same code goes on to confirm(), so a repeated bind can
    // still turn a candidate active. Another code gets an ordinary answer with the result
    // 'locked', and nothing is written.
    if (current && attributionView(db, current).locked) {
      if (current.agentCode === agentCode) return confirm(user)
      const message = textFor(request, ['已有归属，无法更换', 'You already have a promoter'])
      return { result: 'locked', message, ...answerFor(user) }
    }
    const now = Date.now()
    // The end of the window is stored with the attribution, so a later change of the setting
    // doesn't move it.
    const bindExpiresAt = now + bindWindowDays() * DAY_MS
    // Who comes back to the same promoter was brought by them all along.
    const createdAt = current?.agentCode === agentCode ? current.createdAt : now
    // There is one entry for each customer, so the old one goes before the new one takes its id.
    // The new one starts as a candidate even if the old one was active, and confirm() decides
    // whether it moves on.
    attributions.delete({ id: user.id })
    attributions.insert({ id: user.id, agentCode, source, status: 'candidate', createdAt, bindExpiresAt })
    return confirm(user)
  })

  on(app, confirmPromoter, async request => confirm(requireUser(request)))

  /** A candidate's attribution counts once the phone number is proven. */
  function confirm(user: Stored<User>): AffiliateBindAnswer {
    const current = attributions.get(user.id)
    // The order of these checks decides the answer: an active attribution gives 'already' before
    // the phone is looked at, and only a candidate can get 'need_phone'. That answer leaves the
    // candidate as it is, so the same call can be repeated once the number is proven.
    if (!current || !attributionView(db, current).locked) return { result: 'none', ...answerFor(user) }
    if (current.status === 'active') return { result: 'already', ...answerFor(user) }
    if (!isPhoneProven(user)) return { result: 'need_phone', ...answerFor(user) }
    attributions.update(user.id, attribution => (attribution.status = 'active'))
    return { result: 'bound', ...answerFor(user) }
  }
}

const invalidCode = new ApiProblem(400, 'INVALID_CODE', ['推广码无效', 'This invite code is not valid'])
const agentNotFound = new ApiProblem(404, 'AGENT_NOT_FOUND', ['没有这个推广码', 'There is no such invite code'])
const ownCode = new ApiProblem(409, 'SELF_BIND', ['不能绑定自己的推广码', 'This is your own invite code'])

export default routes
