/** The fields of each kind of service but the fitness class, in the order of its form. */
import type { HubContent } from '@/model/hub/hub-content'
import { COACH, type HubSub, type SPORTS_CLASS } from '@/model/hub/hub-tables'
import type { ListField } from '../hub-form'

type TextField = Exclude<keyof HubContent, ListField | 'itinerary'>

/** "half" shares its line with the next one; a "list" is typed one entry a line. */
export type FieldRow =
  | readonly [field: TextField, label: string, placeholder: string, shape?: 'half' | 'multiline']
  | readonly [field: ListField, label: string, placeholder: string, shape: 'list']
  | readonly [field: 'itinerary', label: string]

export interface FieldSection {
  icon: string
  title: string
  subtitle: string
  rows: readonly FieldRow[]
}

export const INTRO_SECTION: FieldSection = {
  icon: '📝',
  title: '详细介绍',
  subtitle: '详情页展示文案',
  rows: [
    ['intro', '简介', '面向用户的详细介绍', 'multiline'],
    ['highlights', '亮点', '每行一项，如：优势1', 'list'],
  ],
}

export const CONTACT_SECTION: FieldSection = {
  icon: '📞',
  title: '联系与发布',
  subtitle: '地址、电话、上线状态',
  rows: [
    ['address', '详细地址', '街道、区域'],
    ['phone', '联系电话', '+60 12-345 6789'],
    ['whatsapp', 'WhatsApp', '+60123456789'],
  ],
}

const TRIP: Omit<FieldSection, 'icon'> = {
  title: '行程信息',
  subtitle: '时长 · 集合 · 行程安排',
  rows: [
    ['duration', '行程时长', '4小时 / 2天1夜'],
    ['departureTime', '出发时间', '每日09:00 / 周六07:00'],
    ['meetingPoint', '集合地点', '地铁站出口、停车场等'],
    ['groupSize', '成团人数', '2人成行', 'half'],
    ['difficulty', '难度', '轻松 / 适中', 'half'],
    ['itinerary', '行程节点'],
    ['includes', '费用包含', '每行一项，如：中文导游', 'list'],
    ['excludes', '费用不含', '每行一项，如：午餐', 'list'],
  ],
}

interface KindSection extends FieldSection {
  titlePlaceholder?: string
}

export const KIND_SECTIONS: Readonly<Record<string, KindSection | undefined>> = {
  'intl-school': {
    titlePlaceholder: '如：吉隆坡国际学校',
    icon: '🏫',
    title: '学校信息',
    subtitle: '课程体系 · 学段 · 学费',
    rows: [
      ['curriculum', '课程体系', 'IB / A-Level / AP'],
      ['grades', '招生学段', '幼儿园 · 小学 · 中学 · 高中'],
      ['schoolType', '学校类型', '私立国际学校'],
      ['founded', '创办年份', '如 1998'],
      ['tuitionNote', '学费说明', '含/不含项目说明'],
      ['admission', '入学要求', '成绩单、面试、测评等', 'multiline'],
      ['facilities', '校园设施', '每行一项，如：恒温泳池', 'list'],
    ],
  },
  'share-room': {
    titlePlaceholder: '如：双子塔旁女生拼房',
    icon: '👥',
    title: '拼房信息',
    subtitle: '床位 · 入住 · 规则',
    rows: [
      ['roomType', '房型', '公寓主卧/次卧'],
      ['beds', '床位', '2人间（剩1床位）'],
      ['gender', '性别要求', '女生优先 / 不限'],
      ['availableFrom', '可入住时间', '即日起 / 2026-06-01'],
      ['deposit', '押金', '2个月租金'],
      ['houseRules', '入住规则', '禁烟、访客登记等', 'multiline'],
      ['nearby', '周边配套', '地铁、商场、学校'],
      ['facilities', '房源设施', '每行一项，如：空调', 'list'],
    ],
  },
  'whole-rent': {
    titlePlaceholder: '如：满家乐2房公寓',
    icon: '🏠',
    title: '整租信息',
    subtitle: '户型 · 面积 · 租期',
    rows: [
      ['layout', '户型', '2房1厅1卫'],
      ['bedrooms', '卧室数', '2', 'half'],
      ['bathrooms', '卫生间', '1', 'half'],
      ['area', '面积', '85㎡'],
      ['floor', '楼层', '中层 / 32层'],
      ['furnished', '家具配置', '齐全 / 部分'],
      ['deposit', '押金', '2+1', 'half'],
      ['leaseTerm', '租期', '最少12个月', 'half'],
      ['facilities', '房屋设施', '每行一项，如：泳池', 'list'],
    ],
  },
  [COACH]: {
    titlePlaceholder: '如：成人1对1私教课',
    icon: '💪',
    title: '1对1课程',
    subtitle: '教练 · 课时 · 场馆',
    rows: [
      ['level', '适合级别', '零基础 / 进阶'],
      ['sessionDuration', '单节时长', '60分钟/节'],
      ['coach', '教练姓名', 'Coach Daniel'],
      ['coachTitle', '教练资质', 'NASM-CPT 等'],
      ['schedule', '上课时间', '周一至六 07:00-21:00'],
      ['venue', '上课地点', '场馆名称或地址'],
      ['suitableFor', '适合人群', '成人 / 儿童 4-8岁'],
      ['packageNote', '课程包说明', '10节套餐价格等', 'multiline'],
    ],
  },
  halfday: { titlePlaceholder: '如：吉隆坡自由行线路', icon: '🌴', ...TRIP },
  weekend: { titlePlaceholder: '如：金马伦一日游', icon: '🏝️', ...TRIP },
  'fresh-group-buy': {
    icon: '🛒',
    title: '团购信息',
    subtitle: '品种 · 配送 · 库存',
    rows: [
      ['variety', '主打品种', '猫山王 / 黑刺'],
      ['dealNote', '团购说明', 'RM100 3~4个果(根据果型及大小)'],
      ['deliveryArea', '配送区域', '吉隆坡 KLCC 区域免费送'],
      ['pickupTime', '采摘/发货', '当日采摘分拣'],
      ['stockNote', '库存说明', '限量批次、需提前锁定名额等', 'multiline'],
    ],
  },
  'local-service': {
    icon: '🛎️',
    title: '服务信息',
    subtitle: '类型 · 区域 · 时效',
    rows: [
      ['serviceType', '服务类型', '家政 / 维修 / 跑腿'],
      ['serviceArea', '服务区域', '吉隆坡市区'],
      ['businessHours', '营业时间', '09:00 - 21:00'],
      ['responseTime', '响应时效', '30分钟内回复'],
    ],
  },
} satisfies Record<Exclude<HubSub, typeof SPORTS_CLASS>, KindSection>
