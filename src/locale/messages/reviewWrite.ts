import type { MessageFamily } from '../family'

/** The page for writing, editing and following up a review. */
export const reviewWrite = {
  loading: ['加载中…', 'Loading…'],
  targetMissingHub: ['内容不存在', 'Content not found'],
  targetMissingInst: ['机构不存在', 'School not found'],

  rejectTitle: ['评价未通过审核', 'Review not approved'],
  contentPlaceholder: ['你的评分将帮助其他家庭做参考', 'Your rating helps other families decide'],

  voiceHold: ['按住开始说话', 'Hold to speak'],
  addPhoto: ['添加图片', 'Add photos'],
  addVideo: ['添加视频', 'Add video'],
  mediaVideo: ['视频', 'Video'],
  mediaVoice: ['语音', 'Voice'],

  followupLabel: ['追评内容', 'Follow-up'],
  followupPlaceholder: ['补充上课后的变化、服务体验等…', 'Share updates after classes, service experience, etc.'],
  anonTitle: ['匿名评价', 'Post anonymously'],
  dragDelete: ['拖动到此处删除', 'Drag here to delete'],

  exitTitle: ['确认退出评价吗？', 'Leave this review?'],
  exitDesc: [
    '已编辑的内容将自动保存，可稍后从我的评价页面快捷进入继续评论。',
    'Your draft is saved automatically. Continue later from My Reviews.',
  ],
  exitConfirm: ['退出评价', 'Leave'],
  exitContinue: ['继续评价', 'Keep editing'],

  transcribing: ['识别中…', 'Recognizing…'],
  noTranscript: ['未能识别出文字', 'No speech detected'],
  cancel: ['取消', 'Cancel'],
  sendVoice: ['发送原语音', 'Send voice only'],
  send: ['发送', 'Send'],
  moveFinger: ['移动手指到这里', 'Move finger here'],
  toText: ['转文字', 'To text'],
  releaseSend: ['松开 发送', 'Release to send'],

  submitting: ['提交中…', 'Submitting…'],
  uploadingVideo: ['视频上传中 {percent}%', 'Uploading video {percent}%'],
  asrRunning: ['语音识别中…', 'Transcribing…'],
  uploading: ['上传中…', 'Uploading…'],
  submitFollowup: ['发布追评', 'Post follow-up'],
  submitEdit: ['保存并提交审核', 'Save & submit for review'],
  submitWrite: ['发布评价', 'Post review'],

  phoneGateTitle: ['绑定手机后可打总分', 'Verify phone to rate overall'],
  phoneRatingHint: [
    '未绑定或未验证手机时，评语所有人可见，但总分暂不计入机构均分；可先给师资/教材等打分，绑定后可在「我的评价」补评分一次。',
    'Without a verified phone, your review is visible but overall stars won’t count toward the school score. You can still rate teachers, materials, students and campus; confirm overall rating later in My reviews.',
  ],
  phoneRatingHintHub: [
    '未绑定或未验证手机时，评语所有人可见，但星级不展示、不计入总分。',
    'Without a verified phone, your words are published, but your stars are neither shown nor counted.',
  ],
  phoneRatingHintGo: ['去绑定', 'Bind'],
  dimensionOnlyTitle: ['分项体验', 'Aspect ratings'],
  dimensionOnlySub: [
    '先给师资、教材、生源、环境打星（不计入总分）',
    'Rate teachers, materials, students and campus (not in overall average yet)',
  ],
  publishedNeedConfirmRating: [
    '评语已提交。绑定手机后可在「我的评价」补评分，帮助其他家长参考',
    'Review submitted. After binding your phone, confirm the rating in My reviews to help other parents.',
  ],

  secUnit: ['{n}秒', '{n}s'],

  star1: ['很差', 'Poor'],
  star2: ['较差', 'Fair'],
  star3: ['一般', 'Average'],
  star4: ['满意', 'Good'],
  star5: ['超赞', 'Excellent'],

  dimTeachers: ['师资', 'Teachers'],
  dimMaterials: ['教材', 'Materials'],
  dimStudents: ['生源', 'Students'],
  dimEnvironment: ['环境', 'Environment'],

  loginRequired: ['请先登录', 'Please sign in'],
  followupRequired: ['请填写追评内容', 'Please enter follow-up text'],
  followupSubmitted: ['追评已提交，等待审核', 'Follow-up submitted for review'],
  publishedReview: ['已发表评价', 'Review published'],

  overallRating: ['总分', 'Overall rating'],
  wait: ['请稍候', 'Please wait'],
  picturesCouldNotBeChosen: ['无法选择图片', 'The pictures could not be chosen'],
  videoCouldNotBeChosen: ['无法选择视频', 'The video could not be chosen'],
  videoTooLarge: ['视频不能超过 {size}MB', 'Video must be {size}MB or smaller'],
  videoCouldNotBePlayed: ['视频播放失败', 'The video could not be played'],
  deleteWhat: ['删除{what}', 'Delete {what}'],
  deleteThis: ['确定删除该{what}吗？', 'Delete this {what}?'],
  remove: ['移除', 'Remove'],
  followUpCannotBeAdded: ['当前不可追加评价', 'A follow-up cannot be added now'],
  reviewCouldNotBeLoaded: ['加载评价失败', 'The review could not be loaded'],
  editClosed: ['当前不可修改评价', 'This review cannot be edited now'],
  followUpPublished: ['追评已发布', 'Follow-up published'],
  onceYouSend: ['温馨提示：本次修改提交后将「无法再次修改」', 'Once you send this, it cannot be edited again.'],
  sendYourChanges: ['确认提交', 'Send your changes?'],
  photo: ['图片', 'photo'],
  video: ['视频', 'video'],
  voice: ['语音', 'voice'],
} satisfies MessageFamily
