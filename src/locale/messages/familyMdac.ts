import type { MessageFamily } from '../family'

/** Family arrival card profiles, invitations and stay reminders. */
export const familyMdac = {
  title: ['入境信息', 'Arrival Info'],
  subtitle: ['全家出行，入境资料一站管理', 'Manage arrival info for the whole family'],
  loginTitle: ['请先登录', 'Sign in required'],
  loginSub: ['登录后可保存与管理入境卡资料', 'Sign in to save and manage MDAC profiles'],
  travelerCount: ['共 {n} 位出行人', '{n} traveler(s)'],

  addTraveler: ['新增入境人', 'Add traveler'],
  passportScan: ['护照识别', 'Scan passport'],
  passportAdd: ['拍护照新增', 'Scan passport'],
  inviteFriend: ['邀好友填写', 'Invite to fill'],
  shareToFriendTitle: ['全家入境资料一站管理（马来西亚 MDAC）', 'Family arrival info (Malaysia MDAC)'],

  empty: ['暂无入境卡资料，请点击上方方式添加', 'No arrival profiles yet — use the actions above'],
  updatedAt: ['更新于 {time}', 'Updated {time}'],
  edit: ['编辑', 'Edit'],
  delete: ['删除', 'Delete'],
  deleteTitle: ['删除资料', 'Delete profile'],
  deleteConfirm: ['确定删除「{name}」的入境信息吗？', 'Delete arrival info for “{name}”?'],
  deleted: ['已删除', 'Deleted'],

  scanning: ['识别中…', 'Scanning…'],
  inviteShareTitle: ['邀请你填写马来西亚入境卡（MDAC）', 'Fill Malaysia arrival card (MDAC) for me'],
  inviteShareTitleValid: [
    '邀请你填写马来西亚入境卡（MDAC）·7日内有效',
    'Fill Malaysia arrival card (MDAC) · valid 7 days',
  ],
  inviteAppOnly: ['请打开微信小程序，在「入境信息」里点邀好友填再分享', 'Use WeChat mini program to invite'],

  friendFillTag: ['好友代填', 'From friend'],
  friendFillExpire: ['好友分享 · {date} 前有效', 'Shared · valid until {date}'],
  prefillAccepting: ['正在接收…', 'Importing…'],
  prefillAccepted: ['已加入入境信息', 'Added to your list'],
  prefillAcceptFailed: ['接收失败', 'Import failed'],
  limitReached: ['出行人数量已达上限', 'Traveler limit reached'],

  stayRemindTagCountry: ['马来西亚', 'Malaysia'],
  stayRemindTagRules: ['入境规则', 'Entry rules'],
  stayRemindRuleLine1: ['单次停留不超过 30 天', 'Max 30 days per stay'],
  stayRemindRuleLine2: ['任意 180 天内累计不超过 90 天', 'Max 90 days in any 180-day period'],

  stayLeaveBy: ['建议在 {date} 前离境（还剩 {days} 天）', 'Leave by {date} ({days} days left)'],
  stayLeaveToday: ['今天须离境（{date}）', 'Leave today ({date})'],
  stayLeaveOver: ['已超过建议离境日（{date}）', 'Past leave-by date ({date})'],
  stayLeaveOrRenewBy: ['建议在 {date} 前离境或续签（还剩 {days} 天）', 'Leave or renew by {date} ({days} days left)'],
  stayLeaveOrRenewToday: ['今天须离境或续签（{date}）', 'Leave or renew today ({date})'],
  stayLeaveOrRenewOver: ['已超过建议离境/续签日（{date}）', 'Past leave/renew-by date ({date})'],

  stayMarkDeparted: ['已离境', 'Departed'],
  stayMarkLongVisa: ['持有长期签证', 'Long-term visa'],
  stayMarkDepartedTitle: ['确认已离境', 'Confirm departure'],
  stayMarkDepartedConfirm: [
    '该出行人已离开马来西亚？确认后将不再每日推送停留提醒，也不再显示建议离境信息。',
    'Has this traveler left Malaysia? Daily stay reminders will stop, and the leave-by hint will be hidden.',
  ],
  stayMarkDepartedDone: ['已标记离境', 'Marked as departed'],
  stayTakeBack: ['撤销离境', 'Not departed'],
  stayTakenBack: ['已撤销，请核对离境日期', 'Taken back. Please check the date of departure'],
  stayMarkLongVisaTitle: ['持有长期签证', 'Long-term visa'],
  stayMarkLongVisaConfirm: [
    '将按签证到期日 {date} 计算建议离境或续签提醒，确认？',
    'Use visa expiry {date} for leave-or-renew reminders?',
  ],
  stayMarkLongVisaDone: ['已设置签证到期日', 'Visa expiry saved'],
  stayMarkConfirm: ['确认', 'Confirm'],
  stayMarkCancel: ['取消', 'Cancel'],
  stayMarkFail: ['保存失败，请重试', 'Save failed, please retry'],
} satisfies MessageFamily
