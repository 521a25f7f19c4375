import type { MessageFamily } from '../family'

/** The promotion tab and the promoter application, with invite links and commissions. */
export const affiliatePromo = {
  title: ['推广中心', 'Promote'],
  sub: ['分享课程与研学，成交后按规则结算佣金', 'Share courses and study tours. Earn commission when deals close.'],

  loginTitle: ['登录后开始推广', 'Sign in to promote'],
  loginDesc: [
    '登录账号后可申请成为推广代理，或管理你的推广码',
    'Sign in to apply as an affiliate agent or manage your promo code.',
  ],

  applyTitle: ['申请成为推广员', 'Apply as promoter'],
  applyDesc: [
    '填写申请后由平台审核。开通后可出码、分享并获得佣金。',
    'Submit for platform review. Once approved, share codes and earn commission.',
  ],
  applyCta: ['申请成为推广员', 'Apply as promoter'],
  applyBadge: ['推广员招募', 'Promoter program'],
  pendingBadge: ['审核中', 'Under review'],
  applyPerk1: [
    '分享课程与研学，成交后按规则结算佣金',
    'Share courses and study tours; earn commission on closed deals',
  ],
  applyPerk2: ['大代理可招募小代理，团队协同推广', 'Master agents can recruit sub-agents for team growth'],
  applyPerk3: ['官方 APP 会话保障成交与售后', 'Official in-app chat for deals and after-sales support'],

  shareToFriend: ['分享给微信好友', 'Share with WeChat friends'],
  shareToFriendHint: ['分享小程序给好友，一起发现优质课程', 'Share the mini program with friends'],
  applyPromoter: ['申请成为推广员', 'Apply as promoter'],
  shareSheetTitle: ['分享', 'Share'],
  shareSheetSubtitle: ['自用省钱 分享赚钱', 'Save for yourself · earn by sharing'],
  appShareTitle: ['Tarnwell · 发现优质语言机构与研学', 'Tarnwell · Language schools & study tours'],

  rejectedHint: ['上次申请未通过：{reason}', 'Last application was rejected: {reason}'],
  pendingTitle: ['申请审核中', 'Application pending'],
  pendingDesc: [
    '平台正在审核你的推广代理申请，通过后可在此出码与分享。',
    'Your affiliate application is under review. You can share codes after approval.',
  ],
  viewStatus: ['查看申请状态', 'View status'],
  disabledTitle: ['推广资格已停用', 'Affiliate disabled'],
  disabledDesc: [
    '当前账号推广资格已停用，如有疑问请联系平台客服。',
    'Your affiliate access is disabled. Contact platform support if needed.',
  ],

  activeTitle: ['你已开通推广', 'You are an affiliate'],
  tierMaster: ['大代理', 'Master'],
  tierSub: ['小代理', 'Sub-agent'],
  agentCode: ['我的代理码', 'My agent code'],
  parentCode: ['上级代理码', 'Master code'],
  copyCode: ['复制代理码', 'Copy code'],
  copied: ['已复制', 'Copied'],
  myTeam: ['我的小代理', 'My sub-agents'],

  inviteLink: ['推广短链', 'Invite link'],
  copyLink: ['复制短链', 'Copy link'],
  linkCopied: ['链接已复制', 'Link copied'],
  qrHint: ['长按可保存二维码；扫码打开推广落地页', 'Long-press to save. Scan to open the invite page.'],
  qrFail: ['二维码加载失败，可先复制短链', 'QR failed to load. Copy the link instead.'],

  shareWeixin: ['微信分享', 'Share on WeChat'],
  shareTitle: ['Tarnwell · 推广邀请', 'Tarnwell invite'],
  shareSummary: ['打开查看语言机构与研学课程', 'Explore language schools and study tours'],
  shareNeedCode: ['暂无代理码', 'No agent code yet'],

  pendingRefHint: [
    '已记录推广码 {code}。登录并验证手机后将确认归属。',
    'Invite code {code} saved. Sign in and verify your phone to confirm attribution.',
  ],
  loginBindDesc: [
    '登录并验证手机后，将把你归属到该推广码（窗口内首次优先，不可被后码抢走）。',
    'After sign-in and phone verification, you will be attributed to this invite code (first-touch wins within the window).',
  ],
  attrCandidate: ['待确认归属：{code}（请完成手机号验证）', 'Pending attribution: {code} (verify phone to confirm)'],
  attrActive: ['当前归属：{code}', 'Attributed to: {code}'],
  attrActiveUntil: ['当前归属：{code}（窗口至 {date}）', 'Attributed to: {code} (until {date})'],
  attrExpired: ['归属已过期：{code}，可被新推广码绑定', 'Attribution expired: {code}. A new code can bind you.'],
  attrLocked: ['归属锁定中：{code}', 'Attribution locked: {code}'],
  attrProtectUntil: ['复购保护中：{code}（至 {date}，期间不可换码）', 'Repurchase protect: {code} (until {date})'],
  attrProtectPermanent: [
    '复购保护中：{code}（首单后永久归属）',
    'Repurchase protect: {code} (permanent after first paid order)',
  ],
  bindNote: [
    '客户扫码/点链后登录并验手机即确认归属；成交后进入复购保护（天数读「分佣管理」），保护期内后码不可抢。',
    'Customers confirm attribution after login + phone verify. After a paid order, repurchase protect locks the agent (days from Commission settings).',
  ],

  contactOps: ['联系平台运营', 'Contact platform ops'],
  contactOpsSeed: ['【推广代理】', '[Affiliate agent]'],
  csSettings: ['客服设置', 'CS settings'],
  contactAdvisor: ['联系推广顾问', 'Contact my advisor'],
  contactAdvisorSeed: ['【咨询推广顾问】', '[Affiliate advisor]'],
  offAppNote: [
    '官方成交与售后以 APP 会话为准；站外沟通不作为归属与佣金依据。',
    'Official deals & support are via in-app chat only. Off-app chats are not used for attribution or commission.',
  ],

  commissionTitle: ['我的佣金', 'My commissions'],
  commissionPending: ['观察中 {amount}', 'Observing {amount}'],
  commissionWithdrawable: ['可提现 {amount}', 'Withdrawable {amount}'],
  commissionEmpty: [
    '暂无佣金单。客户成交并由管理端标已支付后会出现。',
    'No commissions yet. They appear after a customer pays and admin marks the order paid.',
  ],
  commissionStatusPending: ['观察中', 'Observing'],
  commissionStatusWithdrawable: ['可提现', 'Withdrawable'],
  commissionStatusDeducted: ['退款扣回', 'Refund deducted'],
  commissionStatusVoided: ['已冲销', 'Voided'],
  commissionStatusPaid: ['已打款', 'Paid out'],

  levelOff: ['等级加成已关闭，按类目原比例出佣', 'Level bonus off — category rates only'],
  levelOn: [
    '等级 {name}（+{add}pt）· 近{months}月有效成交 {volume}',
    'Level {name} (+{add}pt) · {months}mo volume {volume}',
  ],

  withdrawCta: ['申请提现 {amount}', 'Withdraw {amount}'],
  withdrawHistory: ['提现记录', 'Withdrawals'],
  withdrawSubmitted: ['已提交提现申请', 'Withdraw request submitted'],
  withdrawChanged: ['可提现金额有变，请确认', 'The amount has changed'],
  withdrawFail: ['提现申请失败', 'Withdraw failed'],
  withdrawStatusPending: ['待打款', 'Pending payout'],
  withdrawStatusPaid: ['已打款', 'Paid'],
  withdrawStatusRejected: ['已拒绝', 'Rejected'],
  withdrawStatusCancelled: ['已取消', 'Cancelled'],

  yourApplication: ['当前状态', 'Your application'],
  role: ['身份：', 'Role: '],
  ownCodeLabel: ['代理码：', 'Agent code: '],
  masterAgent: ['上级大代理：', 'Master agent: '],
  underReviewText: [
    '平台审核中，通过后可在分享页出码推广。',
    'The platform is reviewing it. Once approved, your codes are on the Share tab.',
  ],
  rejectedWithReason: [
    '未通过：{reason}。可修改后重新申请。',
    'Not approved: {reason}. You can change it and apply again.',
  ],
  agentDisabled: ['账号已停用，请联系平台运营。', 'This account is disabled. Please contact platform ops.'],
  termsMissing: ['请先勾选协议', 'Please agree to the terms first'],
  masterCodeMissing: ['请填写大代理邀请码', "Please enter the master agent's code"],
  couldNotSubmit: ['提交失败', 'Could not submit'],
  applicationSubmitted: ['已提交申请', 'Application submitted'],
  verifyYourPhone: ['需要验证手机', 'Verify your phone'],
  verifyPhoneToApply: ['申请推广员前请先完成手机号验证。', 'Please verify your phone number before you apply.'],
  verify: ['去验证', 'Verify'],
  formTitle: ['填写申请', 'Your application'],
  supportIsApart: [
    '与平台在线客服无关。大代理可招小代理；小代理只能拉客成交。',
    'Promoters are not part of platform support. Master agents can recruit sub-agents; sub-agents only bring customers.',
  ],
  dealsBelongInChat: [
    '官方成交与售后请走 APP 会话；微信/线下沟通不作为归属与佣金依据，纠纷以 APP 记录为准。',
    'Close deals and handle after-sales in the app chat. WeChat and offline talks do not count for referrals or commission; in a dispute the app records decide.',
  ],
  applyAs: ['申请身份', 'Apply as'],
  masterAgentCode: ['大代理邀请码', 'Master agent code'],
  masterCodeHint: ['请输入大代理的代理码', 'The code of your master agent'],
  entered: ['已输入：', 'Entered: '],
  noteOptional: ['备注（选填）', 'Note (optional)'],
  applyNoteHint: ['简单介绍推广渠道等', 'How you plan to promote'],
  agreeToDealsInChat: [
    '我已阅读并同意：官方成交与售后以 APP 内会话为准；站外沟通不作为归属与佣金依据。',
    'I have read and agree: deals and after-sales are settled in the app chat; talks outside the app do not count for referrals or commission.',
  ],
  submitApplication: ['提交申请', 'Submit application'],
  thesePeopleApplied: [
    '以下为填写你邀请码并提交申请的小代理（开通仍由平台审核）。',
    'These people applied with your code. The platform still reviews each of them.',
  ],
  subTeamEmpty: [
    '暂无小代理，把你的代理码分享给对方即可。',
    'No sub-agents yet. Share your agent code to invite them.',
  ],
  code: ['代理码', 'Code'],
  inviteCodeSaved: ['已记录推广码', 'Invite code saved'],
  noReasonGiven: ['未说明原因', 'no reason given'],
  active: ['已开通', 'Active'],
  notApproved: ['未通过', 'Not approved'],
  disabled: ['已停用', 'Disabled'],
  underReview: ['待平台审', 'Under review'],
  teamSize: ['{n} 人', '{n}'],
} satisfies MessageFamily
