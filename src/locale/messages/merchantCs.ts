import type { MessageFamily } from '../family'

/** Customer-service settings of a school: name, hours, welcome and quick replies. */
export const merchantCs = {
  displayNick: ['客服昵称', 'Display name'],
  displayNickPh: ['留空则显示机构名称', 'Leave blank to use the school name'],

  scheduleTitle: ['在线时段', 'Online hours'],
  scheduleHint: ['点击星期开启在线，再选择开始与结束时间', 'Tap weekdays to go online, then set start and end times'],
  scheduleAllRest: ['当前全部为休息日', 'All days are currently off'],
  timeStart: ['开始', 'Start'],
  timeEnd: ['结束', 'End'],

  saveHint: ['修改后需点击下方保存，才会对用户生效', 'Tap Save below for changes to take effect for users'],
  loadFail: ['加载客服设置失败', 'Failed to load settings'],
  invalidInst: ['无效的机构', 'Invalid school'],

  welcomeSection: ['欢迎语', 'Welcome message'],
  welcomeZhPh: ['用户首次咨询时自动发送（中文）', 'Sent automatically on first contact (Chinese)'],
  welcomeEnPh: ['Sent automatically on first contact (English)', 'Sent automatically on first contact (English)'],
  useDefaultNick: ['使用默认昵称', 'Use default name'],
  tapToChangeAvatar: ['点击更换', 'Tap to change'],

  customReplyTitle: ['自定义回复', 'Custom replies'],
  customReplyEmpty: ['暂无自定义回复，点击下方添加', 'No custom replies yet — tap below to add'],
  nickRestored: ['已恢复为机构名称', 'Reset to school name'],
  useDefaultAvatar: ['使用默认头像', 'Use default avatar'],
  useDefaultAvatarDone: ['已恢复为机构封面头像', 'Restored to school cover avatar'],

  quickReplyTitle: ['快捷回复', 'Quick replies'],
  quickReplyAddCategory: ['添加分类', 'Add category'],
  quickReplyAddCustom: ['自定义回复', 'Custom reply'],
  quickReplyEmpty: ['暂无分类，点击「添加分类」开始配置常用回复语', 'No categories yet — tap Add category to start'],
  quickReplyNoItems: ['暂无消息，点击「自定义回复」添加', 'No replies yet — tap Custom reply to add'],
  quickReplyCategoryPh: ['输入分类名称', 'Category name'],
  quickReplyZhPh: ['输入中文回复语', 'Chinese reply'],
  quickReplyEnPh: ['输入英文回复语', 'English reply'],
  quickReplyCategoryRequired: ['请输入分类名称', 'Enter a category name'],
  quickReplyContentRequired: ['请输入回复内容', 'Enter reply text'],
  quickReplyEdit: ['修改消息', 'Edit reply'],
  quickReplyDeleteCategory: ['确定删除「{title}」及其全部回复语？', 'Delete “{title}” and all its replies?'],
  quickReplyMissingZh: ['（未填写中文）', '(No Chinese text)'],
  quickReplyMissingEn: ['（未填写英文）', '(No English text)'],

  closeIdleChats: ['闲置自动关闭', 'Close idle chats'],
  chatSettings: ['推广客服设置', 'CS settings'],
  welcomeHint: ['客户首次发消息后自动回复（中/英）', 'Answers the first message of a customer (Chinese or English)'],
  chineseWelcome: ['中文欢迎语', 'Chinese welcome'],
  autoCloseHint: [
    '双方超过该天数无新消息则关闭会话（1–90 天）',
    'Closes a chat in which nobody has written for this many days (1–90)',
  ],
  supportSettings: ['机构客服设置', 'Support settings'],
} satisfies MessageFamily
