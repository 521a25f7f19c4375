import type { MessageFamily } from '../family'

/** The editor of a service. */
export const hubEdit = {
  rejected: ['驳回：', 'Rejected: '],
  discard: ['放弃修改', 'Discard'],
  thisTagIsAlreadyThere: ['标签已存在', 'This tag is already there'],
  deleteClassTime: ['删除时段', 'Delete class time'],
  deleteThisClassTime: ['确定删除该课程时段吗？', 'Delete this class time?'],
  start: ['开始时间', 'Start'],
  to: ['至', 'to'],
  end: ['结束时间', 'End'],
  uploading: ['上传中', 'Uploading'],
  shownAt300x300Best: ['封面固定300x300 推荐上传600x600px(1:1)', 'Shown at 300x300, best at 600x600px'],
  tapThePicturesBelow: ['已选「{tag}」，点击下方图片设置标签（可多选）', 'Tap the pictures below to tag them “{tag}”'],
  untitled: ['未命名', 'Untitled'],
  dragInsideTheFrame: [
    '在预览框内拖动，可改变详情页轮播的取景位置',
    'Drag inside the frame to choose what the slide shows',
  ],
  chineseTagHasUp: ['标签最多 {maxTagLength} 个字', 'A Chinese tag has up to {maxTagLength} characters'],
  framingSaved: ['已保存取景', 'Framing saved'],
  discardChanges: ['放弃修改', 'Discard changes'],
  changesThatWereRefusedWill: [
    '被驳回的修改将被删除，无法找回。',
    'The changes that were refused will be deleted for good.',
  ],
  discard2: ['放弃', 'Discard'],
  oneClassTimeIsNot: ['有一个课程时段尚未确认', 'One class time is not confirmed yet'],
  back: ['返回', 'Back'],
  familiesPay: ['家庭在线付款：{price}', 'Families pay {price} in the app'],
  notForSaleInTheApp: ['不能在线付款，家庭需咨询客服', 'Can’t be paid in the app: families have to ask support'],
  noFixedPrice: ['这个价格不能在线付款', 'This price can’t be paid in the app'],
  familiesHaveToAsk: [
    '「{price}」不是一个确定的金额，家庭只能咨询客服。需要在线付款时，请写成「RM 3,950/月」这样。',
    '“{price}” names no single sum, so families have to ask support. To let them pay, write it like “RM 3,950/月”.',
  ],
  saveAnyway: ['仍然保存', 'Save anyway'],
} as const satisfies MessageFamily
