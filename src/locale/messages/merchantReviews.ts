import type { MessageFamily } from '../family'

/** Reviews of a school as its merchant sees them, with the public replies. */
export const merchantReviews = {
  title: ['机构评价', 'School reviews'],
  reviewCount: ['{n} 条评价', '{n} reviews'],
  empty: ['暂无已通过的评价', 'No published reviews yet'],

  reply: ['回复', 'Reply'],
  replying: ['回复中…', 'Sending…'],
  replyCtaSub: ['公开回复会出现在评价下方', 'Shown publicly under the review'],
  editReply: ['修改回复', 'Edit reply'],
  clearReply: ['删除回复', 'Delete reply'],
  replyTitle: ['回复评价', 'Reply to review'],
  replyHint: [
    '新增/修改需管理员审核通过后公开展示；客服私聊不受影响',
    'New/edited replies go public after admin approval; chat support is separate',
  ],
  replyPlaceholder: ['真诚回复家长关切（2～300字）', 'Reply thoughtfully (2–300 characters)'],
  newerReply: ['刚刚提交的另一条回复', 'Another reply, sent just now'],
  replyTooShort: ['回复至少 2 个字', 'At least 2 characters'],
  replySubmitted: ['已提交审核', 'Submitted for review'],
  replyFail: ['回复失败', 'Reply failed'],

  clearConfirmTitle: ['删除回复', 'Delete reply'],
  clearConfirmBody: [
    '确定提交删除申请？通过审核后才会去掉公开回复。',
    'Submit a delete request? The public reply is removed only after approval.',
  ],
  clearSubmitted: ['删除已提交审核', 'Delete submitted for review'],
  clearFail: ['删除失败', 'Delete failed'],

  pendingNew: ['新增回复审核中', 'New reply under review'],
  pendingEdit: ['修改回复审核中', 'Edited reply under review'],
  pendingClear: ['删除回复审核中', 'Delete reply under review'],
  waitingAudit: ['审核中', 'Under review'],
  editPending: ['修改待审内容', 'Edit pending reply'],

  missingId: ['缺少机构 ID', 'Missing school ID'],
  loadFail: ['加载评价失败', 'Failed to load reviews'],

  filterAll: ['全部', 'All'],
  filterPending: ['待回复', 'Pending'],
  filterReplied: ['已回复', 'Replied'],
  filterLow: ['低分', 'Low scores'],
} satisfies MessageFamily
