import type { MessageFamily } from '../family'

/** Personal information page and e-mail binding. */
export const personalInfo = {
  title: ['个人信息', 'Personal info'],
  avatar: ['头像', 'Avatar'],
  nickname: ['昵称', 'Nickname'],
  phone: ['手机', 'Phone'],
  phoneUnbound: ['未绑定', 'Not bound'],
  phoneUnverified: ['未验证', 'Unverified'],
  phoneVerified: ['已验证', 'Verified'],
  email: ['邮箱', 'Email'],
  emailUnset: ['未绑定', 'Not set'],
  emailInputPlaceholder: ['请输入邮箱地址', 'Enter email address'],
  bindEmailTitle: ['请输入要绑定的邮箱', 'Enter email to bind'],
  emailSuggestTap: ['点击补全', 'Tap to complete'],
  emailInvalid: ['请输入正确的邮箱地址', 'Enter a valid email address'],
  emailSaved: ['邮箱已保存', 'Email saved'],
  emailChangeLimit: ['{days} 天内最多修改 {max} 次邮箱，已达上限', 'Email limit: {max} changes per {days} days'],
  nicknameChangeLimit: ['{days} 天内最多修改 {max} 次昵称，已达上限', 'Nickname limit: {max} changes per {days} days'],
  realName: ['实名认证', 'Identity verification'],
  comingSoon: ['即将开放', 'Coming soon'],
  avatarSaved: ['头像已更新', 'Avatar updated'],
} satisfies MessageFamily
