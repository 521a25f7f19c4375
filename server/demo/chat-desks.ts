/*
 * Sets up the chat desk of the demo agent: the defaults, a profile, duty hours and ready-made
 * answers. The texts stand above as pairs, Chinese first and English second, and the fill takes
 * them apart by position into a field for each language. A category is inserted before its
 * replies, because they need its id. Places in the lists become the sort order.
 */
import {
  AgentDefaults,
  AgentProfiles,
  DutySlots,
  QuickReplies,
  QuickReplyCategories,
  SmartReplies,
} from '../chat-settings/records'
import type { Texts } from '../core/problem'
import type { DemoContent } from '../core/services'
import { demoAccounts } from './accounts'
import { demoMediaRef } from './media'

/**
 * Each key is the title of a category, and the order of the keys is the order in which the
 * categories are numbered.
 */
const quickReplies: Readonly<Record<string, readonly Texts[]>> = {
  问候: [
    [
      '您好，我是小安。请问孩子几岁，打算什么时候来？',
      'Hello, this is An. How old is your child, and when would you like to come?',
    ],
    ['请稍等，我帮您查一下。', 'One moment, please. I will look it up for you.'],
    ['不客气，有问题随时找我。', 'You are welcome. Write to me any time.'],
  ],
  报名: [
    [
      '在学校页面选好班级和周期，点“立即报名”就可以了。',
      'Choose a class and a period on the school’s page, then tap “Enroll now”.',
    ],
    [
      '订单会保留 24 小时，付款后学校会联系您确认入学日期。',
      'An order is kept for 24 hours. After payment the school confirms the first day with you.',
    ],
  ],
  出行: [
    [
      '入境卡在抵达前三天内填写，孩子也需要一张。',
      'Fill in the arrival card within three days before you land. Children need one too.',
    ],
    ['教室空调比较足，建议给孩子带一件薄外套。', 'Classrooms are cool, so pack a light jacket.'],
  ],
}

/** They stand in the chats of schools, services and promoters too, so they ask nothing that only one of these can answer. */
const smartReplies: readonly (readonly [question: Texts, answer: Texts])[] = [
  [
    ['订单保留多久？', 'How long is an order kept?'],
    [
      '未付款的订单保留 24 小时，之后自动取消。过期后可以重新下单。',
      'An unpaid order is kept for 24 hours and then ends by itself. You can place it again after that.',
    ],
  ],
  [
    ['付款后可以退款吗？', 'Can I get a refund?'],
    [
      '请在这里写明是哪个订单和退款原因，客服会查看后答复您。',
      'Write here which order it is about and why. Support will look into it and answer you.',
    ],
  ],
  [
    ['需要办签证吗？', 'Do we need a visa?'],
    [
      '要看护照和停留时间，以马来西亚移民局的规定为准。需要学生签证时，请问学校。',
      'That depends on your passport and your stay: the Immigration Department decides. About a student pass, ask the school.',
    ],
  ],
  [
    ['入境卡什么时候填？', 'When is the arrival card due?'],
    [
      '抵达前三天内填写，孩子也需要一张。首页的“入境卡”可以帮您填。',
      'Within three days before you land, for children too. “Arrival Card” on the home page helps you fill it in.',
    ],
  ],
  [
    ['晚上有人回复吗？', 'Will I get an answer at night?'],
    [
      '您可以随时留言，客服上班后会回复。',
      'You can write at any time. Support answers as soon as somebody is on duty.',
    ],
  ],
]

const fill: DemoContent = ({ db }) => {
  const agentUid = demoAccounts.agent.id
  // The stored defaults are read and spread first, so those not named here survive the write.
  db.write(AgentDefaults, {
    ...db.read(AgentDefaults),
    defaultAgentNickNameEn: 'Tarnwell',
    defaultAgentAvatarUrl: demoMediaRef('people/agent-02.svg'),
  })
  // Keyed by the agent's uid. The name shown here is shorter than the nickname of the account.
  db.collection(AgentProfiles).insert({
    id: agentUid,
    displayNickName: '小安',
    displayAvatarUrl: demoMediaRef('people/agent-01.svg'),
  })
  // The two slots share no weekday and together cover 0 to 6: nine hours on five days, six on the
  // other two.
  db.collection(DutySlots).insert({ agentUid, weekdays: [1, 2, 3, 4, 5], startTime: '09:00', endTime: '18:00' })
  db.collection(DutySlots).insert({ agentUid, weekdays: [6, 0], startTime: '10:00', endTime: '16:00' })
  // The outer `entries()` numbers the pairs of title and replies from 0. With 1 added, the three
  // categories get 1, 2 and 3.
  for (const [place, [title, replies]] of Object.entries(quickReplies).entries()) {
    const { id: categoryId } = db.collection(QuickReplyCategories).insert({ title, sortOrder: place + 1 })
    for (const [at, [content, contentEn]] of replies.entries()) {
      // The count starts again in each category: 1 to 3 in the first, 1 and 2 in the others.
      db.collection(QuickReplies).insert({ categoryId, content, contentEn, sortOrder: at + 1 })
    }
  }
  // Each entry is a pair of pairs. Swapping the languages in one would put the English text in the
  // Chinese field, and the types would not notice.
  for (const [[question, questionEn], [answer, answerEn]] of smartReplies) {
    db.collection(SmartReplies).insert({ question, questionEn, answer, answerEn })
  }
}

export default fill
