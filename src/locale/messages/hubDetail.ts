import type { MessageFamily } from '../family'

/** The page of a service. */
export const hubDetail = {
  title: ['详情', 'Details'],
  gone: ['内容不存在或未上线', 'This service is not available'],
  back: ['返回', 'Back'],
  price: ['价格', 'Price'],
  contact: ['咨询联系', 'Contact'],
  years: ['办学年限', 'Years'],
  registrationFee: ['报名费', 'Registration'],
  bookFee: ['订书费', 'Books'],
  loginService: ['请先登录后咨询客服', 'Sign in to contact support'],
  defaultChatName: ['体能客服', 'Fitness support'],
  addBeforeCompare: ['请先加入清单', 'Add it to your list first'],
  defaultShareTitle: ['研学详情', 'Study tour details'],
  nothingToShare: ['暂无可分享内容', 'Nothing to share yet'],
  reviewAfterLogin: ['登录后可发表评价', 'Sign in to write a review'],
  reviewHint: ['分享真实体验，帮助其他家庭', 'Share your experience with other families'],
  newlyListedHint: ['满5条有效评价后显示评分', 'The rating shows after 5 rated reviews'],
  scoreExcellent: ['超赞', 'Excellent'],
  scoreGreat: ['很好', 'Great'],
  scoreGood: ['不错', 'Good'],
  scoreFair: ['一般', 'Fair'],
  scoreLow: ['待提升', 'Needs work'],
} satisfies MessageFamily
