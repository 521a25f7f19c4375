import type { MessageFamily } from '../family'

/** Prompt to bind a phone number. */
export const phoneGate = {
  title: ['绑定手机号', 'Bind phone'],
  authBtn: ['手机号快捷登录', 'Quick phone sign-in'],
  later: ['稍后再说', 'Later'],
  boundOk: ['手机号已绑定', 'Phone bound'],
} satisfies MessageFamily
