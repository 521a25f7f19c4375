import type { MessageFamily } from '../family'

/** Settings page: entries, account switch, notifications, media cache and network node. */
export const settings = {
  title: ['设置', 'Settings'],
  profile: ['个人信息', 'Profile'],
  studentInfo: ['学员信息', 'Student info'],
  accountSecurity: ['账号安全', 'Account security'],
  notifications: ['消息通知', 'Notifications'],
  cacheSettings: ['清空缓存', 'Clear cache'],
  chatMediaPolicyTip: [
    '聊天媒体是自动策略，不影响首页/详情/评价图。缓存长期保留，需要时可手动清理。',
    'Chat media uses an automatic policy; it does not affect home, detail, or review images. Cache is kept long-term; clear anytime.',
  ],
  language: ['语言设置', 'Language settings'],
  about: ['关于Tarnwell', 'About Tarnwell'],

  logout: ['退出登录', 'Log Out'],
  switchAccount: ['切换账号', 'Switch account'],
  switchAccountTitle: ['切换账号', 'Switch account'],
  switchAccountPick: ['选择要登录的账号', 'Choose an account'],
  switchAccountOther: ['使用其他账号登录', 'Sign in with another account'],
  switchAccountSuccess: ['已切换账号', 'Account switched'],
  switchAccountExpired: ['该账号登录已过期，请重新输入密码', 'Session expired. Please sign in again.'],
  switchAccountCurrent: ['当前登录', 'Current'],

  notifyEnabled: ['已开启', 'On'],
  notifyDisabled: ['已关闭', 'Off'],
  notifyNotSet: ['未开启', 'Not enabled'],
  notifyUnknown: ['未知', 'Unknown'],
  notifyEnabledHint: [
    '通知已开启，可及时收到客服回复与系统消息。如需关闭，请在系统设置中调整。',
    'Notifications are on. You will receive customer service replies and system alerts. To turn off, use system settings.',
  ],

  pushSelfTest: ['推送自检', 'Push self-test'],
  pushSelfTestHint: ['测通知', 'Test'],
  pushSelfTestLoading: ['发送中…', 'Sending…'],
  pushSelfTestOk: [
    '已向本机推送（成功 {sent}/{clients}）。请立刻按 Home 回桌面或锁屏，看是否出现「推送测试」。若没有：确认通知已开 → 完全杀掉 App → 重新打开登录后再自检一次。',
    'Push sent to this device ({sent}/{clients}). Press Home or lock the screen for “Push test”. If nothing: enable notifications → force-quit → reopen, sign in, then self-test again.',
  ],
  pushSelfTestFail: ['推送未成功：{detail}', 'Push failed: {detail}'],
  pushSelfTestNoClient: [
    '服务器还没有本机推送标识。请先开启系统通知，重新打开 App 并登录，再试一次。',
    'No push client registered yet. Enable notifications, reopen the app while logged in, then retry.',
  ],
  pushSelfTestNotConfigured: [
    '服务端未配置推送中转，请先在服务器上填写 PUSH_RELAY_URL 和 PUSH_RELAY_SECRET。',
    'The server has no push relay configured. Set PUSH_RELAY_URL and PUSH_RELAY_SECRET on the server first.',
  ],
  pushSelfTestUnknown: ['未知错误', 'Unknown error'],

  logoutTitle: ['退出登录', 'Log Out'],
  logoutConfirm: ['确定要退出当前账号吗？', 'Are you sure you want to log out?'],
  logoutConfirmRemembered: [
    '确定要退出当前账号吗？本机会记住该账号，方便快捷登录；如需移除，请在登录页点该账号上的“×”。',
    'Are you sure you want to log out? This phone remembers the account for a quick sign-in; to remove it, tap the × on its card on the sign-in page.',
  ],

  clearImageCache: ['清理图片缓存', 'Clear media cache'],
  clearImageCacheHint: [
    '释放已下载的封面、详情与聊天历史媒体（不含您自己发送的本地副本）',
    'Free downloaded covers, details, and chat history (not your sent copies)',
  ],
  clearImageCacheDone: ['媒体缓存已清理', 'Media cache cleared'],
  clearImageCacheConfirm: [
    '确定清理全部本地媒体缓存吗？下次查看将重新下载。',
    'Clear all locally cached media? Items will download again when viewed.',
  ],
  chatImagePrefetchOff: ['关闭', 'Off'],
  chatImagePrefetchWifi: ['仅 Wi‑Fi', 'Wi‑Fi only'],
  chatImagePrefetchAlways: ['始终', 'Always'],
  chatPrefetchScopeVisible: ['仅当前屏（推荐）', 'Visible only (recommended)'],
  chatPrefetchScopeRecent: ['最近一页', 'Recent page'],
  chatPrefetchScopeAll: ['全部历史（费流量）', 'All history (uses more data)'],
  mediaCacheRetentionLong: ['长期保留', 'Long-term'],

  mediaRegion: ['网络节点', 'Network node'],
  mediaRegionAuto: ['智能选择（推荐）', 'Auto(recommended)'],
  mediaRegionAutoCn: ['智能选择（国内）', 'Auto (China)'],
  mediaRegionAutoIntl: ['智能选择（海外）', 'Auto (Overseas)'],
  mediaRegionCn: ['国内：大陆专线', 'China: Mainland dedicated line'],
  mediaRegionIntl: ['海外：全球专线', 'Overseas: Global dedicated line'],
  mediaRegionEffectiveCn: ['当前：国内', 'now: China'],
  mediaRegionEffectiveIntl: ['当前：海外', 'now: Overseas'],
  mediaRegionSaved: ['已保存；建议清理图片缓存后生效', 'Saved; clear media cache to apply fully'],

  securityCheck: ['安全验证', 'Security check'],
  securityCheckDidNotLoad: ['安全验证页加载失败，请检查网络', 'The security check did not load. Check your network'],
  securityCheckWasCancelled: ['人机验证已取消', 'The security check was cancelled'],
  oneCachedFile: ['\n({count} 个文件)', '\n({count} file)'],
  cachedFiles: ['\n({count} 个文件)', '\n({count} files)'],
} satisfies MessageFamily
