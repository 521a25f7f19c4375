import type { MessageFamily } from '../family'

/** Phone verification page: bind, verify, correct. */
export const phoneVerify = {
  redirectToast: ['请先验证手机号', 'Please verify your phone number first'],
  title: ['手机号验证', 'Phone verification'],
  titleBind: ['绑定手机号', 'Bind phone'],
  titleVerify: ['验证手机号', 'Verify phone'],
  titleCorrect: ['更换手机号', 'Change phone'],
  descBind: [
    '绑定并验证手机号后，可使用下单、发消息、写评价等功能。',
    'Bind and verify your phone to place orders, chat, and write reviews.',
  ],
  descVerify: [
    '请验证当前手机号归属，验证通过后即可使用全部功能。',
    'Verify ownership of your current number to unlock all features.',
  ],
  descCorrect: [
    '仅可纠正一次。验证新手机号即可，无需旧号短信。',
    'One-time correction. Verify your new number only; no SMS to the old number.',
  ],
  phoneLabel: ['手机号', 'Phone'],
  phoneLabelNew: ['新手机号', 'New phone'],
  changePhone: ['更改手机号', 'Change number'],
  useCurrentPhone: ['使用当前号', 'Use current'],
  codeLabel: ['验证码', 'Code'],
  codePlaceholder: ['短信验证码', 'SMS code'],
  getCode: ['获取验证码', 'Get code'],
  sending: ['发送中', 'Sending'],
  submit: ['完成验证', 'Verify'],
  submitting: ['提交中…', 'Submitting…'],
  codeSent: ['验证码已发送', 'Code sent'],
  sendFailed: ['发送失败', 'Send failed'],
  invalidPhone: ['请输入正确手机号', 'Enter a valid phone number'],
  fillCode: ['请输入验证码', 'Enter the SMS code'],
  success: ['验证成功', 'Verified'],
  failed: ['验证失败', 'Verification failed'],
  phoneInUseTitle: ['手机号已被使用', 'Number already in use'],
  phoneInUseDesc: [
    '该手机号已绑定其他账号。请更换手机号，或使用已有账号登录。',
    'This number is linked to another account. Use a different number or sign in to that account.',
  ],
} satisfies MessageFamily
