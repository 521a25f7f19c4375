import type { MessageFamily } from '../family'

/** Change-password page, also for a required change of an initial password. */
export const changePassword = {
  title: ['修改密码', 'Change password'],
  requiredTitle: ['修改初始密码', 'Change initial password'],
  requiredDesc: [
    '该账号被要求修改密码，请先修改后再使用下单、消息、评价等功能。',
    'Your account requires a password change before ordering, messaging, or reviews.',
  ],
  optionalDesc: ['请输入原密码和新密码', 'Enter your current and new password'],
  oldPassword: ['原密码', 'Current password'],
  newPassword: ['新密码', 'New password'],
  confirmPassword: ['确认新密码', 'Confirm new password'],
  oldPasswordHint: ['请输入当前密码', 'Enter current password'],
  submit: ['确认修改', 'Update password'],
  success: ['密码已修改', 'Password updated'],
  fillRequired: ['请填写原密码和新密码', 'Enter current and new password'],
  mismatch: ['两次输入的新密码不一致', 'New passwords do not match'],
  sameAsOld: ['新密码不能与原密码相同', 'New password must differ from the current one'],
  requiredToast: ['请先修改初始登录密码', 'Please change your initial password first'],
  requiredHint: ['修改完成前，部分功能将不可用', 'Some features stay locked until you update your password'],
  goChange: ['去修改', 'Change now'],
} satisfies MessageFamily
