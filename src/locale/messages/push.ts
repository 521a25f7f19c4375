import type { MessageFamily } from '../family'

/** Notification permission prompts and the reminder banner. */
export const push = {
  permissionTitle: ['开启消息通知', 'Enable notifications'],
  permissionBody: [
    '开启后可及时收到客服回复与系统通知，避免错过重要消息。',
    'Get customer service replies and system alerts in time so you do not miss important messages.',
  ],
  permissionConfirm: ['开启', 'Enable'],
  permissionLater: ['暂不', 'Not now'],
  permissionNotGrantedToast: [
    '未开启通知。可稍后在「设置 → 消息通知」中开启。',
    'Notifications stay off. You can enable them later in Settings → Notifications.',
  ],
  deniedBody: [
    '您已关闭通知权限。请在系统设置中允许「Tarnwell」发送通知。',
    'Notification permission is off. Please allow notifications for this app in system settings.',
  ],
  unsupported: ['当前浏览器不能显示通知。', 'This browser can’t show notifications.'],
  bannerHint: ['未开启通知，可能错过客服回复 → 去开启', 'Notifications off, you may miss replies → Turn on'],

  newMessage: ['新消息', 'New message'],
  newDeviceSigned: ['其他设备登录提醒', 'New device signed in'],
  newDeviceText: [
    '您的账号刚在另一台设备登录。如非本人操作，请在账号安全中退出该设备。',
    'Your account was just used to sign in on another device. If this was not you, sign that device out in Account security.',
  ],
  view: ['查看', 'View'],
  gotIt: ['知道了', 'Got it'],
} satisfies MessageFamily
