/** Cards that users hand to the platform, and that administrators submit on the official site. */
import {
  countAssistRequests,
  listAssistRequests,
  requestAssistance,
  settleAssistRequest,
} from '@/model/arrival-card/calls'
import { leadingDate } from '@/model/arrival-card/form'
import { travelerIdentityKey } from '@/model/arrival-card/profile-merge'
import { Users } from '../account/records'
import { requireUser } from '../core/access'
import { on } from '../core/calls'
import { KEPT_AFTERWARDS_MS } from '../core/expiry'
import { oneOf, optional, readInput, text, wholeNumber } from '../core/input'
import { ApiProblem, notFound } from '../core/problem'
import type { Routes } from '../core/services'
import { requireRoom } from '../core/storage-bounds'
import { AssistRequests, type AssistRequest } from './records'
import { mdacForm } from './travelers'

const ROOM_BYTES = 200_000
const MAX_LISTED = 200

/** Until it is settled or, when nobody does that, until its person has arrived. */
function usefulUntil({ status, settledAt, createdAt, form }: AssistRequest): number {
  if (status !== 'pending') return settledAt ?? createdAt
  return Math.max(createdAt, Date.parse(leadingDate(form.arrivalDate)) || 0)
}

const routes: Routes = (app, { db, deletion, expiry, notices }) => {
  const requests = db.collection(AssistRequests)
  const users = db.collection(Users)
  deletion.cleanUpBy(uid => requests.delete({ uid }))
  expiry.endBy(() => {
    const overdue = requests.find().filter(each => usefulUntil(each) < Date.now() - KEPT_AFTERWARDS_MS)
    requests.delete({ id: overdue.map(({ id }) => id) })
  })

  /** Asking again for a person who still waits corrects that request. */
  on(app, requestAssistance, async request => {
    const { id: uid, nickName } = requireUser(request)
    const { form, label } = readInput(request.body, { form: mdacForm, label: optional(text({ max: 128 })) })
    const sent = { form, label: label ?? '' }
    const own = requests.find({ uid })
    const waiting = own.find(
      each => each.status === 'pending' && travelerIdentityKey(each.form) === travelerIdentityKey(form),
    )
    if (waiting) requests.update(waiting.id, each => Object.assign(each, sent))
    else {
      requireRoom([...own, sent], ROOM_BYTES)
      requests.insert({ uid, ...sent, status: 'pending', mdacPin: '', createdAt: Date.now() })
      for (const admin of users.find({ role: 'admin' })) {
        const body = [`${nickName} 申请协助填写入境卡`, `${nickName} asks for help with an arrival card`] as const
        notices.push({ uid: admin.id }, ['协助填写', 'Entry assist'], body, { type: 'mdac_admin_submit' })
      }
    }
    return { ok: true }
  })

  on(app, listAssistRequests, async ({ query }) => {
    const { status } = readInput(query, { status: optional(oneOf(['pending', 'done', 'cancelled'])) })
    return {
      items: requests
        .find({ status: status ?? 'pending' }, { order: '-createdAt', limit: MAX_LISTED })
        .map(({ uid, settledAt: _, ...item }) => {
          const user = users.get(uid)
          return { ...item, userId: uid, userNick: user?.nickName ?? '', userPhone: user?.phone ?? '' }
        }),
      counts: {
        pending: requests.count({ status: 'pending' }),
        done: requests.count({ status: 'done' }),
        cancelled: requests.count({ status: 'cancelled' }),
      },
    }
  })

  on(app, countAssistRequests, async () => ({ pending: requests.count({ status: 'pending' }) }))

  on(app, settleAssistRequest, async ({ params, body }) => {
    const found = requests.get(readInput(params, { id: wholeNumber() }).id)
    const { status, mdacPin } = readInput(body, {
      status: oneOf(['done', 'cancelled']),
      mdacPin: optional(text({ max: 64 })),
    })
    if (!found) throw notFound()
    if (found.status !== 'pending') {
      throw new ApiProblem(409, 'ALREADY_SETTLED', ['该请求已处理', 'This request has been dealt with already'])
    }
    const pin = (status === 'done' && mdacPin) || ''
    requests.update(found.id, each => Object.assign(each, { status, mdacPin: pin, settledAt: Date.now() }))

    const name = found.label || found.form.name
    const outcome =
      status === 'done'
        ? ([
            `${name} 的入境卡已提交官网。${pin && `PIN：${pin}`}`,
            `The arrival card of ${name} has been submitted.${pin && ` PIN: ${pin}`}`,
          ] as const)
        : ([
            `${name} 的协助填写已取消，请自行在官网登记。`,
            `We have cancelled the request for ${name}. Please register on the official site yourself.`,
          ] as const)
    notices.tell(found.uid, ['入境卡协助填写', 'Your arrival card'], outcome, { type: 'system' })
    return { ok: true }
  })
}

export default routes
