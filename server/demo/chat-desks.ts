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

const smartReplies: readonly (readonly [question: Texts, answer: Texts])[] = [
  [
    ['可以先试听吗？', 'Is there a trial lesson?'],
    [
      '有的学校可以试听。打开学校页面，直接问它的客服，答复最快。',
      'Some schools offer one. Open the school’s page and ask its own support there.',
    ],
  ],
  [
    ['零基础能跟上吗？', 'Can beginners join?'],
    [
      '很多学校有零基础班，班级说明里写着适合谁。首页的免费英语测评可以先看看孩子的水平。',
      'Many schools have classes for beginners; each class says whom it is for. The free level test on the home page shows where your child stands.',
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
    ['学校附近怎么住？', 'Where can we stay?'],
    [
      '首页的“住宿”里有学校附近的房源，每处都写着价格和租法。',
      'Under “Stay” on the home page you find places near the schools, each with its price and its terms.',
    ],
  ],
  [
    ['学费包含什么？', 'What do the fees cover?'],
    [
      '报名按钮上的价格已含学校收取的注册费和书本费，按钮旁写着明细。',
      'The price on the enrollment button includes the school’s registration and book fees, and names them.',
    ],
  ],
]

const fill: DemoContent = ({ db }) => {
  const agentUid = demoAccounts.agent.id
  db.write(AgentDefaults, {
    ...db.read(AgentDefaults),
    defaultAgentNickNameEn: 'Tarnwell',
    defaultAgentAvatarUrl: demoMediaRef('people/agent-02.svg'),
  })
  db.collection(AgentProfiles).insert({
    id: agentUid,
    displayNickName: '小安',
    displayAvatarUrl: demoMediaRef('people/agent-01.svg'),
  })
  db.collection(DutySlots).insert({ agentUid, weekdays: [1, 2, 3, 4, 5], startTime: '09:00', endTime: '18:00' })
  db.collection(DutySlots).insert({ agentUid, weekdays: [6, 0], startTime: '10:00', endTime: '16:00' })
  for (const [place, [title, replies]] of Object.entries(quickReplies).entries()) {
    const { id: categoryId } = db.collection(QuickReplyCategories).insert({ title, sortOrder: place + 1 })
    for (const [at, [content, contentEn]] of replies.entries()) {
      db.collection(QuickReplies).insert({ categoryId, content, contentEn, sortOrder: at + 1 })
    }
  }
  for (const [[question, questionEn], [answer, answerEn]] of smartReplies) {
    db.collection(SmartReplies).insert({ question, questionEn, answer, answerEn })
  }
}

export default fill
