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
      '大多数学校可以免费试听一节课。告诉我们想去的学校和日期，我们来预约。',
      'Most schools offer one free lesson. Tell us the school and the day, and we will book it.',
    ],
  ],
  [
    ['零基础能跟上吗？', 'Can beginners join?'],
    [
      '可以。入学前会做分级测试，孩子和水平相近的同学一起上课。',
      'Yes. After a placement test, children learn with others of their level.',
    ],
  ],
  [
    ['需要办签证吗？', 'Do we need a visa?'],
    [
      '要看护照和停留时间。告诉我们行程，我们帮您向学校确认。',
      'That depends on your passport and your stay. Tell us your dates and we will check with the school.',
    ],
  ],
  [
    ['学校附近怎么住？', 'Where can we stay?'],
    [
      '首页的“住宿”里有学校附近的公寓，多数可以按周租。',
      'Under “Stay” on the home page you find flats near the schools, most of them by the week.',
    ],
  ],
  [
    ['学费包含什么？', 'What do the fees cover?'],
    [
      '学费只含课程。注册费和书本费列在学校页面的学费下方。',
      'Tuition covers the lessons. Registration and books are listed below it on the school’s page.',
    ],
  ],
]

const fill: DemoContent = ({ db }) => {
  const agentUid = demoAccounts.agent.id
  db.write(AgentDefaults, { ...db.read(AgentDefaults), defaultAgentAvatarUrl: demoMediaRef('people/agent-02.svg') })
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
