/** What the simulated parts of the phone say, Chinese and English. */
import { phoneLanguage } from '../texts'

const TEXTS = {
  mark: ['模拟手机', 'Simulated phone'],
  faults: ['试试出错时会怎样', 'Or see what happens when'],

  face: ['面容识别', 'Face recognition'],
  fingerprint: ['指纹识别', 'Fingerprint'],
  rightFace: ['是我本人', "It's my face"],
  wrongFace: ['不是本人', "It's another face"],
  rightFinger: ['用我的手指', 'Use my finger'],
  wrongFinger: ['手指不匹配', "The finger doesn't match"],
  triesLeft: ['不匹配，还可以试 {count} 次', 'No match, {count} tries left'],
  sensorFault: ['传感器故障', 'The sensor fails'],

  carrierTitle: ['本机号码', "This phone's number"],
  agreeFirst: ['请先勾选同意条款', 'Please agree to the terms first'],
  carrierFault: ['运营商认证失败', 'The carrier refuses'],

  whoSignsIn: ['选择一位测试用户登录 Tarnwell', 'Pick a test user to sign in to Tarnwell'],
  weixinTitle: ['微信授权', 'WeChat authorisation'],
  weixinMissing: ['没有安装微信', "WeChat isn't installed"],
  weixinModuleMissing: ['安装包不含微信登录', 'The app lacks the WeChat module'],

  appleTitle: ['通过 Apple 登录', 'Sign in with Apple'],
  appleExpiring: ['凭证即将过期', 'The credential is about to expire'],
  appleFault: ['授权失败', 'Authorisation fails'],

  toChat: ['发送给微信好友', 'Send to a WeChat chat'],
  toTimeline: ['分享到朋友圈', 'Share to WeChat Moments'],
  cardText: ['对方会看到这张卡片：', 'This is the card that others see:'],
  miniProgram: ['小程序', 'Mini program'],
  send: ['发送', 'Send'],
  sendForReal: ['用这台设备的分享功能发送链接', 'Share the link with this device'],
  sendFault: ['微信没有打开', "WeChat doesn't open"],
  launchTitle: ['打开微信小程序', 'Open a WeChat mini program'],
  launch: ['打开', 'Open'],

  webPage: ['网页', 'Web page'],
  pageMissing: ['页面没有显示？', 'Nothing to see here?'],
  openInBrowser: ['在浏览器中打开', 'Open it in the browser'],
} as const

type StandInText = keyof typeof TEXTS

export function say(key: StandInText, values: Record<string, string | number> = {}): string {
  const text: string = TEXTS[key][phoneLanguage() === 'en' ? 1 : 0]
  return text.replace(/\{(\w+)\}/g, (_, name: string) => String(values[name]))
}
