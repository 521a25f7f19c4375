/*
 * Writes the demo chats: one that runs over sixty days, two of the parent, and three that show
 * other states. Chats are kept as short lines, which `writeConversation` turns into stored
 * messages one after another, so that a line can quote the one before. It then marks everything as
 * read and hands back a function for later changes. Callers use that to close or suspend a chat or
 * to take back a read mark, which works only because it runs last.
 */
import type { ChatRole } from '@/model/chat/chat-answers'
import { PLATFORM_DESK, type Desk } from '@/model/chat/desk'
import { buildHomeInstitutionCard } from '@/model/institution/home/home-card'
import { findOrBeginConversation } from '../chat/conversations'
import { Conversations, type Conversation, type Message } from '../chat/records'
import { storeMessage } from '../chat/sending'
import type { Documents } from '../core/documents'
import { DAY_MS, HOUR_MS } from '../core/limits'
import type { DemoContent } from '../core/services'
import { demoAccounts } from './accounts'
import { familyUid } from './families'
import { demoMediaRef, type DemoMediaName } from './media'
import { kualaLumpur } from './schools/kuala-lumpur'

/** A family that has written to the platform on each of sixty days. It signs in by a code. */
export const longChat = { phone: '13800020001', nickName: '小满妈妈', messages: 600 }

/** `quotes`: the message before. */
type Line = readonly [role: ChatRole, said: string | Partial<Message>, quotes?: 'quotes']

/**
 * Messages hold the key alone, not the whole reference.
 */
const keyOf = (name: DemoMediaName) => demoMediaRef(name).key
/**
 * `as const` keeps `type` a literal; a plain string would not fit a message.
 */
const picture = (name: DemoMediaName) => ({ type: 'image', mediaKey: keyOf(name) }) as const
const voice = (name: DemoMediaName, content: string) => ({ type: 'audio', mediaKey: keyOf(name), content }) as const

/**
 * The review count and rating are set by hand here, not counted from stored reviews.
 */
const homeCard = buildHomeInstitutionCard({ ...kualaLumpur[101], id: 101, reviewCount: 12, displayRating: 4.8 }, 0, {
  locale: 'zh-Hans',
})
const schoolCard = {
  title: '双棕语言中心',
  cover: demoMediaRef('scenes/school-city-tower.svg'),
  priceLine: '',
  recordType: 'institution',
  recordId: 101,
  // Each phone writes this text in its own language.
  card: { ...homeCard, reviewCountText: '' },
}

/**
 * The quoting line answers the voice message right above it. A line put between the two would
 * become the quoted one.
 */
const withPlatform: readonly Line[] = [
  ['user', '您好，我女儿 9 岁，想寒假去吉隆坡读四周，有推荐的学校吗？'],
  ['agent', '您好！四周的话建议选小班，孩子开口的机会多。您看过哪几家？'],
  ['user', { type: 'card', content: JSON.stringify(schoolCard) }],
  ['agent', '这家很适合第一次来的孩子。给您看看教室和校园。'],
  ['agent', picture('scenes/lesson-circle-time.svg')],
  [
    'agent',
    {
      type: 'video',
      mediaKey: keyOf('clips/school-tour.mp4'),
      videoThumb: demoMediaRef('scenes/school-villa-garden.svg'),
    },
  ],
  ['user', voice('voices/parent-question.m4a', '6')],
  ['agent', '可以的。先做 20 分钟分级测试，每周一都能插班。', 'quotes'],
  ['user', '太好了，我和她爸爸商量一下。'],
]

/**
 * Here the agent's lines come from the school: the fill passes the merchant's uid for them.
 */
const withSchool: readonly Line[] = [
  ['user', '老师好，请问午餐是学校提供吗？孩子对花生过敏。'],
  ['agent', '学校提供午餐，厨房不用花生。报名时再登记一下过敏信息就好。'],
  ['agent', picture('scenes/lesson-lunch.svg')],
  ['user', voice('voices/parent-thanks.m4a', '4')],
]

/**
 * The long chat takes five of these eleven pairs a day. As 5 and 11 share no factor, the starting
 * pair comes round again only after eleven days.
 */
const exchanges: readonly (readonly [question: string, answer: string])[] = [
  ['明天校车几点到公寓？', '8 点 10 分到大堂门口，请提前五分钟下楼。'],
  ['这周要带什么材料吗？', '带课本和水壶就好，周四有美术课，可以多带一件旧 T 恤。'],
  ['小满今天上课怎么样？', '老师说她主动举手了两次，还和同桌一起读完了一本绘本。'],
  ['周末附近有适合孩子去的地方吗？', '可以去湖滨公园，上午不晒，旁边还有飞禽公园。'],
  ['想再续两周，还来得及吗？', '来得及，班里还有位置，我先请学校为您留着。'],
  ['下雨天体育课还上吗？', '照常上，改在室内馆。'],
  ['孩子有点咳嗽，附近有会中文的诊所吗？', '公寓对面就有一家，医生会说中文，晚上九点前都开着。'],
  ['作业里的这个单词她总记不住。', '不着急，睡前跟着音频读三遍，老师下周还会带着复习。'],
  ['公寓的洗衣机不太会用。', '左边旋钮转到 Quick，再按开始键。还不行的话我请管家上门。'],
  ['游泳课可以改到周六吗？', '可以，周六上午十点有一个名额，已经帮您登记了。'],
  ['结业的时候有证书吗？', '有的，最后一个周五发，还有老师写的学习报告。'],
]

/** Both sides have read it all. Gives the function that changes the conversation afterwards. */
export function writeConversation(
  db: Documents,
  userUid: number,
  desk: Desk,
  agentUid: number,
  from: number,
  lines: readonly Line[],
) {
  // Asked for by user and desk, so the daily calls of the long chat need to pass no id along.
  const { id: conversationId } = findOrBeginConversation(db, userUid, desk)
  // Null until the first message is stored, so a first line has nothing to quote. `lines` must not
  // be empty, or the read marks below would be null.
  let before: number | null = null
  for (const [at, [senderRole, said, quotes]] of lines.entries()) {
    // Messages are 90 seconds apart: the ninth comes 12 minutes after `from`. The line's own
    // fields are spread last and could replace any of those above.
    before = storeMessage(db, {
      conversationId,
      senderRole,
      senderUid: senderRole === 'user' ? userUid : agentUid,
      replyToId: quotes ? before : null,
      createdAt: from + at * 90_000,
      ...(typeof said === 'string' ? { content: said } : said),
    }).id
  }
  const change = (changes: Partial<Conversation>) =>
    db.collection(Conversations).update(conversationId, each => Object.assign(each, changes))
  // Both marks move to the last message stored.
  change({ userLastReadMsgId: before!, agentLastReadMsgId: before! })
  return change
}

const fill: DemoContent = ({ db }) => {
  const { parent, agent, merchant } = demoAccounts
  const now = Date.now()
  // Passes on the function that `writeConversation` returns, which the calls below use at once.
  const toPlatform = (uid: number, from: number, lines: readonly Line[]) =>
    writeConversation(db, uid, PLATFORM_DESK, agent.id, from, lines)

  // 09:00 in Malaysia, so that each day's messages share a date there.
  const morning = now - (now % DAY_MS) + HOUR_MS
  // Ten messages a day, five questions and five answers, make 60 days of 600. The total must stay
  // a multiple of ten, or the loop would run a day more.
  const days = longChat.messages / 10
  for (let day = 0; day < days; day++) {
    const lines = [0, 1, 2, 3, 4].flatMap((at): Line[] => {
      // Day 0 takes pairs 0 to 4, day 1 takes 5 to 9, and day 2 takes 10 and then 0 to 3.
      const [question, answer] = exchanges[(day * 5 + at) % exchanges.length]!
      // A picture replaces the third answer on days 5, 17, 29, 41 and 53.
      const said = day % 12 === 5 && at === 2 ? picture('scenes/lesson-art.svg') : answer
      return [
        ['user', at ? question : `早上好，今天是第 ${day + 1} 天。${question}`],
        ['agent', said],
      ]
    })
    // Day 0 lies 60 days before `morning` and day 59 one day before it, so no message is dated
    // ahead of now.
    toPlatform(familyUid(longChat.nickName), morning - (days - day) * DAY_MS, lines)
  }

  toPlatform(familyUid('老周在路上'), morning - 6 * DAY_MS, [
    ['user', '报名后可以改入学日期吗？'],
    ['agent', '可以，已经帮您改到下个月第一个周一。'],
  ])({ status: 'closed', closeNote: '已改期' })
  toPlatform(familyUid('豆豆爸'), morning - 3 * DAY_MS, [
    ['user', '两个孩子一起报名有优惠吗？'],
    ['agent', '我向学校确认一下，明天回复您。'],
  ])({ status: 'suspended' })
  toPlatform(parent.id, morning - 2 * DAY_MS, withPlatform)
  writeConversation(db, parent.id, { kind: 'institution', subjectId: 102 }, merchant.id, morning - DAY_MS, withSchool)
  // Only the family has written. Setting the agent's mark back to 0 makes both messages unread for
  // the agent, while the family's own mark stays.
  toPlatform(familyUid('Emma Zhang'), now - HOUR_MS, [
    ['user', 'Hello! Is there a class for a five-year-old in July?'],
    ['user', 'We would stay for three weeks.'],
  ])({ agentLastReadMsgId: 0 })
}

export default fill
