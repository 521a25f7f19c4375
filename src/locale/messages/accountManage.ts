import type { MessageFamily } from '../family'

/** Account editing in user management. */
export const accountManage = {
  phone: ['绑定手机', 'Phone'],
  nickName: ['昵称', 'Nickname'],
  editTitle: ['编辑账号', 'Edit account'],
  newPassword: ['新密码', 'New password'],
  newPasswordPlaceholder: ['留空则不修改', 'Leave blank to keep unchanged'],
  confirmNewPassword: ['确认新密码', 'Confirm new password'],
  saveOk: ['账号已更新', 'Account updated'],
  deleteConfirmTitle: ['删除账号', 'Delete account'],
  deleteConfirmContent: [
    '确定删除 UID {uid}（{phone}）？此操作不可恢复。',
    'Delete UID {uid} ({phone})? This cannot be undone.',
  ],
  deleteOk: ['账号已删除', 'Account deleted'],
  passwordMismatch: ['两次输入的新密码不一致', 'New passwords do not match'],
  phoneRequired: ['请填写有效手机号', 'Enter a valid phone number'],
  country: ['国家/地区', 'Country/region'],
} satisfies MessageFamily
