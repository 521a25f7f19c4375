import type { MessageFamily } from '../family'

/** Customer-service defaults in user management: nicknames and welcome messages. */
export const userManageCs = {
  defaultProfile: ['平台默认形象', 'Default agent profile'],
  nickCnPh: ['Tarnwell', 'Tarnwell'],
  nickEnPh: ['Zevirazi Zuza', 'Zevirazi Zuza'],
  welcomeAuto: ['自动欢迎语', 'Auto welcome'],
  welcomeHint: [
    '用户发送消息后，平台客服将立即自动回复对应语言内容',
    'Sent automatically after the user’s first message in a session',
  ],
  welcomeCnPh: ['您好，请问有什么可以帮到您？', 'Hello! How can we help you?'],
  welcomeEnPh: ['Hello! How can we help you?', 'Hello! How can we help you?'],
  autoTranslateHint: ['只填一侧即可，保存时自动翻译另一侧', 'Fill either side — the other is auto-translated on save'],
  nickRequired: ['请至少填写中文或英文昵称', 'Enter at least CN or EN nickname'],
  welcomeRequired: ['请至少填写中文或英文欢迎语', 'Enter at least CN or EN welcome message'],
  saved: ['已保存', 'Saved'],
} satisfies MessageFamily
