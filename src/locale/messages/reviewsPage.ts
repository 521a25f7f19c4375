import type { MessageFamily } from '../family'

/** The user's own reviews: tabs, drafts, review states, follow-ups and restoring. */
export const reviewsPage = {
  title: ['我的评价', 'My Reviews'],
  loading: ['加载中…', 'Loading…'],
  emptyTitle: ['暂无评价', 'No reviews yet'],
  emptyDesc: ['在机构详情页发表评价后，会显示在这里', 'Reviews you post on school detail pages appear here'],
  emptyBtn: ['去首页逛逛', 'Browse home'],
  filterEmpty: ['暂无相关评价', 'No reviews here yet'],

  tabAll: ['全部', 'All'],
  tabToReview: ['待评价', 'To review'],
  tabApproved: ['已评价', 'Reviewed'],
  tabDrafts: ['草稿箱', 'Drafts'],

  stampDraftBox: ['草稿', 'Draft'],
  stampPendingAudit: ['待审核', 'Pending'],

  toReviewEmpty: ['暂无待评价的机构', 'No schools to review'],
  toReviewGo: ['去评价', 'Review'],

  draftsEmpty: ['暂无草稿', 'No drafts yet'],
  draftSaved: ['已自动保存草稿', 'Draft saved'],
  draftTooLate: ['追评期已过，文字为您保留', 'Too late to add this. Your words are kept'],
  draftContinue: ['继续评价', 'Continue'],
  draftSelectAll: ['全选', 'Select all'],
  draftDelete: ['删除', 'Delete'],
  draftDeleteTitle: ['删除草稿', 'Delete drafts'],
  draftDeleteConfirm: ['确定删除所选 {n} 条评价草稿？', 'Delete {n} selected draft(s)?'],
  draftDeleted: ['已删除', 'Deleted'],
  draftSelectedCount: ['已选 {n} 项', '{n} selected'],

  rejectInlineHint: ['评价未通过审核，请点击修改后重新提交', 'Review was rejected. Tap to edit and resubmit.'],
  noticeTitle: ['有 {n} 条评价可修改重提', '{n} review(s) need revision'],
  noticeDesc: [
    '请根据驳回原因修改；再次提交后将无法修改',
    'Edit per rejection reason; resubmitted reviews cannot be edited again',
  ],

  statusRejected: ['已驳回', 'Rejected'],
  statusRejectedPermanent: ['已驳回（无法再提交）', 'Rejected (cannot resubmit)'],
  statusPending: ['审核中', 'Under review'],
  statusApproved: ['已评价', 'Reviewed'],
  statusProcessing: ['处理中', 'Processing'],
  statusDeleted: ['已删除', 'Deleted'],
  goEdit: ['>去修改', '> Edit'],

  confirmRating: ['补评分', 'Confirm rating'],
  confirmRatingHint: [
    '计入机构均分，帮助其他家长参考（仅一次）',
    'Count toward school score to help other parents (once)',
  ],
  confirmRatingTitle: ['确认补评分？', 'Confirm rating?'],
  confirmRatingBody: [
    '确认后，这条评价的星级将计入机构对外评分，且不可再次修改计入状态。',
    'After confirm, this review’s stars will count toward the public school score. You can’t undo this.',
  ],
  confirmRatingOk: ['确认', 'Confirm'],
  confirmRatingNeedPhone: ['请先绑定并验证手机号', 'Please bind and verify your phone first'],
  confirmRatingDone: ['已计入机构评分', 'Now counts toward school score'],

  rejectReason: ['驳回原因：', 'Rejection reason: '],
  followupTag: ['追评', 'Follow-up'],
  tapFollowup: ['点击追加评价', 'Tap to add follow-up'],
  goFollowup: ['去追评 ›', 'Add follow-up ›'],
  followupPending: ['追评审核中', 'Follow-up under review'],
  reviewPending: ['已发表评价', 'Review published'],

  canRemove: ['可从列表中移除', 'Can remove from list'],
  deleteBtn: ['删除', 'Delete'],
  collapseDeleted: ['收起已删除评价', 'Hide deleted reviews'],

  restoreEntry: ['恢复评价', 'Restore reviews'],
  restoreEntrySub: ['{n} 条 · {days} 天内可恢复', '{n} item(s) · restorable within {days} days'],
  restoreSectionTitle: ['已删除评价', 'Deleted reviews'],
  restoreWithin: ['{n} 天内可以恢复', 'Restorable within {n} days'],
  restoreExpired: ['已超过恢复期限', 'Restore period expired'],
  restoreBtn: ['恢复', 'Restore'],

  deleteTitle: ['删除评价', 'Delete review'],
  deleteConfirm: [
    '删除后可在「已驳回」中通过「恢复评价」找回，{days} 天内有效。',
    'You can restore it from Rejected via Restore within {days} days.',
  ],
  deleted: ['已删除', 'Deleted'],
  restored: ['评价已恢复', 'Review restored'],

  loadFailed: ['加载失败', 'Load failed'],
  deleteFailed: ['删除失败', 'Delete failed'],
  restoreFailed: ['恢复失败', 'Restore failed'],

  toastRejectedPermanent: ['已驳回（无法再提交）', 'Rejected (cannot resubmit)'],
  toastFollowupPending: ['追评审核中，请耐心等待', 'Follow-up under review — please wait'],
  toastReviewPending: ['请耐心等待评价同步至全球服务器', 'Please wait while your review syncs to global servers'],

  mediaImages: ['图片 {n}', '{n} photos'],
  mediaAudio: ['语音', 'Voice'],
  mediaVideo: ['视频', 'Video'],
  mediaOnly: ['含多媒体评价', 'Media review'],

  writeAReview: ['写评价', 'Write a review'],
  linkInvalid: ['参数错误', 'This link is not valid'],
  allReviews: ['全部评价', 'All reviews'],
  newestOnly: ['只显示最新的 {count} 条评价', 'Only the newest {count} reviews are shown'],
  studentReviews: ['学员评价', 'Student reviews'],
  addToYourReview: ['继续补充你的体验…', 'Add to your review…'],
  shareYourExperience: ['分享你的真实体验…', 'Share your experience…'],
  voiceAdded: ['原语音已添加', 'Voice added'],
  addedToYourReview: ['已写入评价内容', 'Added to your review'],
  languageSchool: ['语言机构', 'Language school'],
} satisfies MessageFamily
