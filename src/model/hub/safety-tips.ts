import type { MessagePair } from '@/locale/family'
import { COACH, getHubSubMeta, SPORTS_CLASS, type HubSub } from './hub-tables'

const SAFETY_POINTS: Readonly<Record<Exclude<HubSub, 'intl-school'>, readonly MessagePair[]>> = {
  'share-room': [
    ['核验对方身份，留存相关信息', 'Check who you share with, and keep a copy of their details'],
    ['锁好门窗，妥善保管贵重物品', 'Lock doors and windows, and keep valuables safe'],
    ['费用分摊清晰，不转借账户', 'Agree on who pays what, and never lend an account'],
    ['记好应急电话，遇情况及时求助', 'Keep emergency numbers at hand, and call for help early'],
  ],
  'whole-rent': [
    ['核验房源资质，确认房东身份', 'Check the listing and who the landlord is'],
    ['锁好门窗，贵重物品妥善保管', 'Lock doors and windows, and keep valuables safe'],
    ['签约留存凭证，明确权责条款', 'Keep the signed lease, and know what each side owes'],
    ['记好应急电话，遇问题及时求助', 'Keep emergency numbers at hand, and ask for help early'],
  ],
  [SPORTS_CLASS]: [
    ['课前充分热身，动作循序渐进', 'Warm up well, and build up step by step'],
    ['听从专业指导，不盲目超负荷', 'Follow the coach, and don’t push past your limits'],
    ['不适立即停止，及时告知教练', 'Stop at once when something hurts, and tell the coach'],
    ['课后拉伸放松，做好防护措施', 'Stretch afterwards, and wear protective gear'],
  ],
  [COACH]: [
    ['提前告知病史与身体限制', 'Tell the coach about illnesses and injuries beforehand'],
    ['动作标准优先，不盲目追求强度', 'Good form comes before intensity'],
    ['全程听从指令，不擅自加难度', 'Follow the instructions, and don’t make it harder on your own'],
    ['出现不适马上停，及时沟通', 'Stop when something feels wrong, and say so'],
  ],
  halfday: [
    ['提前规划路线，告知亲友行程', 'Plan the route, and tell family or friends where you go'],
    ['随身带好证件，保管贵重财物', 'Carry your papers, and look after valuables'],
    ['不去偏僻区域，不轻易信陌生人', 'Stay out of remote places, and be careful with strangers'],
    ['记好应急电话，遇情况及时求助', 'Keep emergency numbers at hand, and call for help early'],
  ],
  weekend: [
    ['跟紧团队集合点，不擅自离队', 'Know the meeting point, and stay with the group'],
    ['听从导游指引，遵守安全规范', 'Follow the guide and the safety rules'],
    ['保管随身物品，记好返程时间', 'Look after your things, and remember when the bus leaves'],
    ['身体不适及时说，不勉强坚持', 'Say so when you feel unwell, and don’t carry on regardless'],
  ],
  'fresh-group-buy': [
    ['核验商品资质，确认新鲜度', 'Check where the food comes from and how fresh it is'],
    ['收货当面查验，坏品及时退换', 'Look through it on delivery, and return what is spoiled'],
    ['支付走正规渠道，保留凭证', 'Pay through official channels, and keep the receipt'],
    ['按需下单，避免食材变质浪费', 'Order what you need, so that nothing goes to waste'],
  ],
  'local-service': [
    ['选正规商家，核验服务资质', 'Choose a registered business, and check its licence'],
    ['提前约定价格与服务范围', 'Agree on the price and the work beforehand'],
    ['交易留痕，拒绝私下大额转账', 'Keep a record, and make no large private transfers'],
    ['遇纠纷及时沟通，保留证据', 'Talk early when something goes wrong, and keep the proof'],
  ],
}

interface HubSafetyTip {
  icon: string
  title: string
  badge: string
  points: readonly string[]
  titleEn: string
  badgeEn: string
  pointsEn: readonly string[]
}

/** Advice for families, in place of a list that is empty. */
export const HUB_SAFETY_TIPS: Readonly<Record<string, HubSafetyTip | undefined>> = Object.fromEntries(
  Object.entries(SAFETY_POINTS).map(([key, points]) => {
    const { icon, label } = getHubSubMeta(key)
    const tip: HubSafetyTip = {
      icon,
      title: `${label} · 安全提示`,
      titleEn: 'Safety tips',
      badge: '信息导览',
      badgeEn: 'Good to know',
      points: points.map(([zh]) => zh),
      pointsEn: points.map(([, en]) => en),
    }
    return [key, tip]
  }),
)
