import type { MessageFamily } from '../family'

/** Customer-service settings of a sport hub item. */
export const sportCs = {
  pageTitle: ['体能客服设置', 'Sport support settings'],
  defaultTitle: ['体能客服', 'Sport support'],
  invalidHub: ['无效的运动项目', 'Invalid sport hub item'],
  displayNickPh: ['留空则显示默认昵称', 'Leave blank to use the default name'],
  whoAnswers: [
    '家长的咨询由平台客服回复。这里设置会话中显示的名称、时段和欢迎语，以及客服可用的快捷回复。',
    'Platform Support answers families. Here you set the name, hours and welcome that the chat shows, and quick replies for the agents.',
  ],
  scheduleHint: ['设置您作为体能客服的在线时段', 'Set your online hours as sport support agent'],
  welcomeZhPh: ['用户首次咨询体能客服时自动发送（中文）', 'Auto-sent on first contact (Chinese)'],
  welcomeEnPh: ['Sent when user contacts sport CS (English)', 'Auto-sent on first contact (English)'],
  saveHint: ['保存后对用户咨询该运动项目时生效', 'Changes apply after you save'],
} satisfies MessageFamily
