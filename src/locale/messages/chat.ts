import type { MessageFamily } from '../family'

/** Chat panel: input, footprints, quick replies, media. */
export const chat = {
  customer: ['接待用户', 'Customer'],
  readonlyBanner: ['仅可查看会话，管理员回复已关闭', 'View only — admin replies are disabled'],
  closedBanner: ['会话已办结，发送消息可继续沟通', 'Session closed — send a message to continue'],
  loadingHistory: ['加载历史…', 'Loading history…'],
  loadingOlderMessages: ['正在加载历史消息…', 'Loading older messages…'],
  pullOlderHint: ['继续上滑可查看更早消息', 'Pull up for earlier messages'],
  consultProject: ['咨询项目', 'Inquiry'],

  footprintTitle: ['足迹', 'Footprints'],
  footprintSub: ['点选卡片后，在勾选处点发送给客服', 'Select a card, then tap Send at the checkmark'],
  footprintEmpty: ['暂无浏览记录，去首页逛逛吧', 'No browsing history — explore Home'],
  sendToAgent: ['发送给客服', 'Send to Support'],

  quickReplyTitle: ['快捷回复', 'Quick Replies'],
  quickReplySub: ['上下滑动，点选消息即可发送', 'Scroll and tap to send'],
  quickReplyCommon: ['常用', 'Common'],
  quickReplyEmpty: [
    '暂无快捷回复，请管理员在「用户权限 → 客服管理 → 快捷回复」中配置',
    'No quick replies — configure in User Access → Support → Quick Replies',
  ],

  inputPlaceholder: ['输入消息 实时沟通', 'Message Support'],
  agentPlaceholder: ['输入消息 实时沟通', 'Write a message'],
  footprintBtn: ['足迹', 'Browse'],
  quickBtn: ['快捷', 'Quick'],
  sendBtn: ['发送', 'Send'],
  guestLetter: ['客', 'G'],
  locateMsgFailed: ['定位消息失败', 'Could not locate message'],

  serviceHoursHint: [
    '客服在线时间为 {summary}，您可随时留言，非在线时段将于客服上线后回复',
    'Support hours: {summary}. You may leave a message anytime; replies when online.',
  ],
  serviceHoursHintLines: [
    '客服在线时间为 {lines}，您可随时留言，非在线时段将于客服上线后回复',
    'Support hours: {lines}. You may leave a message anytime; replies when online.',
  ],
  readByUser: ['用户已阅', 'Read'],
  readByAgent: ['客服已阅', 'Seen by agent'],

  historyLoadFailed: ['历史消息加载失败', 'Failed to load history'],
  agentBusy: ['客服正忙，请稍后再进行咨询', 'Support is busy — try again later'],
  agentBusyShort: ['客服正忙', 'Support busy'],
  sending: ['发送中…', 'Sending…'],
  sendFailed: ['发送失败', 'Send failed'],
  sendAgain: ['重新发送', 'Send again'],
  deleteUnsent: ['删除这条未发送的消息？', 'Delete this unsent message?'],

  pickFromAlbum: ['从相册选择', 'Choose from album'],
  pickPhoto: ['拍照', 'Take photo'],
  uploadFailed: ['上传失败', 'Upload failed'],
  selectFailed: ['选择失败', 'Selection failed'],

  saveToAlbumSuccess: ['已保存到相册', 'Saved to your album'],
  saveToAlbumBtn: ['保存至手机相册', 'Save to Photos'],
  saveToAlbumFailed: ['保存失败', 'Could not save image'],
  saveToAlbumNeedAuth: ['请在设置中允许保存到相册', 'Allow photo library access in Settings'],
  original: ['原图', 'Original'],
  viewOriginal: ['查看原图', 'View original'],
  viewOriginalLoading: ['加载原图…', 'Loading original…'],
  viewOriginalFailed: ['原图加载失败', 'Failed to load original'],

  agentName: ['在线客服', 'Support'],
  quote: ['引用', 'Quote'],
  videoSizeLimit: ['视频不能超过 50MB', 'Video must be 50MB or smaller'],
  videoUploadResume: ['从 {percent}% 继续上传', 'Resuming from {percent}%'],
  videoUploadResumePct: ['续传{percent}%', 'Resume {percent}%'],
  uploadRetry: ['上传失败，点击重试', 'Upload failed — tap to retry'],

  previousMonth: ['上个月', 'Previous month'],
  nextMonth: ['下个月', 'Next month'],
  calendarHint: ['绿点表示有聊天记录，点击可跳转', 'Days with a green dot have messages. Tap one to go there'],
  schoolUnknown: ['机构无效', 'This school is not known'],
  removeTheQuote: ['取消引用', 'Remove the quote'],
  photosAndVideos: ['照片和视频', 'Photos and videos'],
  recentRepliesHint: ['发送过的快捷回复会出现在这里', 'Quick replies that you have sent appear here'],
  noRepliesOfPromoter: [
    '暂无快捷回复，可在「分享 → 客服设置」中添加',
    'No quick replies yet — add them in Share → CS settings',
  ],
  noRepliesOfSchool: [
    '暂无快捷回复，可在「我的 → 客服设置」中添加',
    'No quick replies yet — add them in Profile → Support settings',
  ],
  picture: ['图片', 'Picture'],
  video: ['视频', 'Video'],
  backToNewest: ['回到最新消息', 'Back to the newest message'],
  fileIsGone: ['文件无效，请重新选择', 'This file is gone. Please choose it again'],
  keyboard: ['键盘', 'Keyboard'],
} satisfies MessageFamily
