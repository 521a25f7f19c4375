import type { MessageFamily } from '../family'

/** Account deletion request and its cooling-off period. */
export const accountDeletion = {
  title: ['注销账号', 'Delete account'],
  intro: [
    '申请后进入 {days} 天冷静期。到期将删除账号个人数据并释放登录身份；期间仅可登录以撤销注销。',
    'After you request deletion, a {days}-day cooling-off period starts. When it ends, personal data is removed and login identities are released. During the period you can only sign in to cancel.',
  ],
  introImmediate: [
    '您的账号注册未满 {days} 天，确认后将立即注销完成，全端立刻失效且不可恢复。',
    'Your account was created within the last {days} days. Confirming will delete it immediately on all platforms. This cannot be undone.',
  ],

  effectsTitle: ['注销后将发生', 'What happens after deletion'],
  effect1: [
    'iOS、Android、小程序等所有端均无法再使用本账号',
    'The account will no longer work on iOS, Android, or mini programs',
  ],
  effect2: [
    '手机号、微信、Apple 等登录方式将被释放，可重新注册新账号',
    'Phone, WeChat, and Apple sign-in will be released so you can register again',
  ],
  effect3: ['个人资料、收藏、浏览记录等将被清除', 'Profile, favorites, and browse history will be cleared'],
  effect4: ['您发表的评价内容将保留，并以匿名方式展示', 'Your reviews stay visible and are shown anonymously'],
  effectPaid: [
    '已付款的 {names}（共 {price}）将随账号消失，之后无法查询或退款。如需退款，请先办妥再注销',
    'What you have paid for goes with the account and can’t be looked up or refunded later: {names} ({price}). If you want a refund, settle it first',
  ],
  blockedTitle: ['当前无法注销', 'Deletion is not available'],

  confirmTitle: ['身份确认', 'Confirm identity'],
  confirmSms: [
    '请输入发至当前绑定手机号的验证码以确认注销申请。',
    'Enter the SMS code sent to your bound phone to confirm.',
  ],
  confirmNoPhone: [
    '当前账号未绑定手机号，勾选确认后即可提交注销，无需短信验证。',
    'No phone is bound. Check the box below to submit deletion — no SMS verification required.',
  ],
  confirmPassword: ['请输入登录密码以确认注销申请。', 'Enter your login password to confirm.'],
  confirmSession: [
    '您已登录，无需验证码，勾选确认后即可提交注销。',
    'You are signed in, so no code is needed. Check the box below to submit deletion.',
  ],
  passwordLabel: ['登录密码', 'Login password'],
  passwordPlaceholder: ['请输入登录密码', 'Enter login password'],
  ackLabel: [
    '我已了解：申请后 {days} 天内可撤销；到期后账号不可恢复。',
    'I understand: I can cancel within {days} days; after that the account cannot be restored.',
  ],
  ackLabelImmediate: [
    '我已了解：确认后账号立即注销，且不可恢复。',
    'I understand: the account will be deleted immediately and cannot be restored.',
  ],

  submit: ['申请注销', 'Request deletion'],
  submitImmediate: ['立即注销', 'Delete now'],
  submitConfirmTitle: ['确认申请注销？', 'Request deletion?'],
  submitConfirmTitleImmediate: ['确认立即注销？', 'Delete account now?'],
  submitConfirmBody: [
    '将进入 {days} 天冷静期，期间账号不可正常使用，仅可登录撤销。',
    'A {days}-day cooling-off period will start. The account cannot be used normally; sign in only to cancel.',
  ],
  submitConfirmBodyImmediate: [
    '将立即删除本账号及个人数据，全端无法再登录，且不可恢复。',
    'Your account and personal data will be deleted immediately. You will be signed out on all platforms. This cannot be undone.',
  ],
  submitFail: ['申请失败', 'Request failed'],

  deletedTitle: ['账号已注销', 'Account deleted'],
  deletedBody: [
    '账号已立即注销完成。您已退出登录，可用原手机号/微信/Apple 重新注册。',
    'Your account has been deleted. You are signed out and may register again with the same phone, WeChat, or Apple ID.',
  ],
  requestedTitle: ['已提交注销申请', 'Deletion requested'],
  requestedBody: [
    '将在约 {days} 天内完成注销。冷静期内再次登录可撤销。',
    'Deletion will complete in about {days} days. Sign in during the cooling-off period to cancel.',
  ],
  requestedBodyDated: [
    '预计于 {date} 完成注销（约 {days} 天）。冷静期内再次登录可撤销。',
    'Scheduled for {date} (about {days} days). Sign in before then to cancel.',
  ],

  pendingTitle: ['账号注销冷静期', 'Cooling-off period'],
  pendingBody: [
    '账号处于注销冷静期（约 {days} 天）。到期前可撤销；到期后将无法登录。',
    'Your account is in a cooling-off period (about {days} days). Cancel before it ends, or you will lose access.',
  ],
  pendingBodyDated: [
    '账号将于 {date} 完成注销（约 {days} 天冷静期）。到期前可撤销。',
    'Deletion is scheduled for {date} (about {days} days). You can cancel before then.',
  ],
  pendingHint: ['冷静期内不可使用其它功能。', 'Other features are unavailable during this period.'],
  cancelDeletion: ['撤销注销', 'Cancel deletion'],
  cancelConfirmTitle: ['撤销注销？', 'Cancel deletion?'],
  cancelConfirmBody: ['撤销后账号恢复正常使用。', 'Your account will return to normal use.'],
  cancelOk: ['已撤销注销', 'Deletion cancelled'],
  cancelFail: ['撤销失败', 'Could not cancel'],
  notPending: ['账号未处于注销流程', 'Account is not pending deletion'],
  leaveAccount: ['退出并离开', 'Sign out'],
} satisfies MessageFamily
