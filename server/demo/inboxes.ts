/** What waits in the inboxes of the demo's agent, merchant and promoter. */
import { PLATFORM_DESK } from '@/model/chat/desk'
import { advisorDeskOf } from '../chat/desks'
import { DAY_MS, HOUR_MS } from '../core/limits'
import type { DemoContent } from '../core/services'
import { AffiliateAttributions } from '../promotion/records'
import { demoAccounts } from './accounts'
import { demoAgentCode } from './affiliates'
import { writeConversation } from './conversations'
import { familyUid } from './families'

/** Families whom the demo promoter looks after. Only the first has written to them. */
export const promoterCustomers = ['糯米团子妈', '广州骑楼', 'Ananya'] as const

/**
 * All times are counted back from a single `now`, so the conversations keep their distances from
 * one another.
 */
const fill: DemoContent = ({ db }) => {
  const { agent, merchant, promoter } = demoAccounts
  const now = Date.now()
  const school = { kind: 'institution', subjectId: 102 } as const
  // For the conversations with the merchant and the promoter that end on a family's message.
  const unanswered = { agentLastReadMsgId: 0 }

  // The block ends 24 hours after the message: 4 hours have passed and 20 remain.
  writeConversation(db, familyUid('Kevin'), PLATFORM_DESK, agent.id, now - 4 * HOUR_MS, [
    ['user', '低价代订机票，加我私聊'],
  ])({ blockedUntil: now + 20 * HOUR_MS })
  writeConversation(db, familyUid('安安麻麻'), PLATFORM_DESK, agent.id, now - 2 * HOUR_MS, [
    ['user', '周六的试听课几点开始？'],
    ['agent', '上午九点，提前十分钟到前台就好。'],
  ])

  writeConversation(db, familyUid('王先生'), school, merchant.id, now - 3 * DAY_MS, [
    ['user', '请问成人班晚上有课吗？'],
    ['agent', '有的，周二和周四晚上七点各一节。'],
  ])
  writeConversation(db, familyUid('Mia妈'), school, merchant.id, now - HOUR_MS / 2, [
    ['user', '老师好，七月第二周还有名额吗？孩子八岁。'],
  ])(unanswered)

  // The position staggers the dates: the three families were bound 2, 3 and 4 days ago and expire
  // in 28, 27 and 26 days, so each binding spans 30 days.
  for (const [at, nickName] of promoterCustomers.entries()) {
    db.collection(AffiliateAttributions).insert({
      id: familyUid(nickName),
      agentCode: demoAgentCode,
      source: 'scan',
      status: 'active',
      createdAt: now - (at + 2) * DAY_MS,
      bindExpiresAt: now + (28 - at) * DAY_MS,
    })
  }
  const customer = familyUid(promoterCustomers[0])
  // The desk is looked up for this family and taken as found, so keep this after the loop that
  // binds the family to the promoter.
  writeConversation(db, customer, advisorDeskOf(db, customer)!, promoter.id, now - 3 * HOUR_MS, [
    ['user', '吴悠你好，你们去年住的那个公寓离学校远吗？'],
  ])(unanswered)
}

export default fill
