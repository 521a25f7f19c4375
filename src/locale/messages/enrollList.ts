import type { MessageFamily } from '../family'

/** The orders page and its combined payment. */
export const enrollList = {
  title: ['我的订单', 'My Orders'],
  tabAll: ['全部', 'All'],
  tabPending: ['待付款', 'To pay'],
  tabPaid: ['已付款', 'Paid'],
  tabRefund: ['退款售后', 'Refunds'],
  selectAll: ['全选', 'Select all'],
  selectedCount: ['已选 {n} 件', '{n} selected'],
  statusPending: ['待付款', 'To pay'],
  statusPaid: ['已付款', 'Paid'],
  statusRefund: ['退款售后', 'Refund / after-sales'],
  payBy: ['{time} 前付款', 'Pay by {time}'],
  payByTomorrow: ['明天 {time} 前付款', 'Pay by {time} tomorrow'],
  checkoutTotal: ['合计', 'Total'],
  checkoutPending: ['{n} 件待付', '{n} to pay'],
  batchPay: ['合并付款', 'Pay selected'],
  batchPayCount: ['合并付款({n})', 'Pay selected ({n})'],
  emptyAll: ['暂无报名项目', 'No enrollments yet'],
  emptyTab: ['暂无{tab}项目', 'No {tab} items'],
  emptyPendingSub: ['确认报名并付款后 24 小时内完成支付', 'Complete enrollment and pay within 24 hours'],
  emptyAllSub: ['提交付款或报名后在此查看', 'Submitted enrollments appear here'],
  emptyOtherSub: ['在详情页完成报名后查看记录', 'Enroll on a school detail page to see records here'],
  selectToPay: ['请选择要支付的项目', 'Select items to pay'],
  batchPayTitle: ['合并付款', 'Combined payment'],
  payFailed: ['支付失败', 'Payment failed'],
  paySuccess: ['支付成功', 'Payment successful'],

  studyTour: ['研学', 'Study tour'],
} satisfies MessageFamily
