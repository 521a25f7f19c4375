import type { MessageFamily } from '../family'

/** System settings: limits, switches, recognition providers and the clear-all actions. */
export const sysSettings = {
  title: ['系统设置', 'System Settings'],
  mediaLimitsTitle: ['客服聊天媒体限额', 'CS media upload limits'],
  mediaTypeImage: ['图片', 'Images'],
  mediaTypeAudio: ['语音', 'Audio'],
  mediaTypeVideo: ['视频', 'Video'],
  selectRole: ['用户类型', 'User type'],
  resetDefault: ['默认', 'Default'],

  profileTitle: ['头像与昵称与邮箱', 'Avatar, nickname & email'],
  profileDailyMax: ['每日上限（次）', 'Daily max (times)'],
  profileWindowDays: ['统计周期（天）', 'Window (days)'],
  profileMaxCount: ['周期内可修改次数', 'Max changes per window'],
  profileLimitHint: [
    '头像、昵称、邮箱共用此规则（各自独立计数）',
    'Avatar, nickname and email each follow this rule separately',
  ],

  reviewRateTitle: ['评价风控', 'Review rate limits'],
  reviewRateDesc: [
    '限制同一用户每日发评次数与可评价机构数，保存后即时生效',
    'Cap reviews and institutions per user per day; changes apply immediately',
  ],
  reviewMaxPerDay: ['每天最多评价次数（0=不限）', 'Max reviews / day (0 = unlimited)'],
  reviewMaxInstitutionsPerDay: ['每天最多评价机构数（0=不限）', 'Max institutions / day (0 = unlimited)'],
  reviewRateHint: [
    '仅统计新提交的语言机构评价（待审也占额度）；追评、驳回后改稿不占。与「同机构 30 天冷却」同时生效。',
    'Counts new language-institution reviews only (pending still counts). Follow-ups and rejected resubmits do not. Works with the 30-day per-institution cooldown.',
  ],

  orderSwitchTitle: ['订单开关', 'Order switch'],
  orderSwitchDesc: [
    '关闭后用户无法「立即报名」提交待付款订单',
    'When off, users cannot submit pending orders via Enroll now',
  ],
  orderSwitchHint: [
    '默认开启。关闭不影响已有待付款/已付款订单，也不影响管理端标已支付。',
    'On by default. Turning off does not affect existing orders or admin mark-paid.',
  ],

  levelTestTitle: ['英语分级评测', 'Level test'],
  levelTestDesc: [
    '关闭后「开始评测」显示即将开放，进行中的评测不受影响',
    'When off, the test is shown as coming soon. Tests under way are not affected',
  ],

  dailyMax: ['每日上限（0=不限）', 'Daily max (0 = unlimited)'],
  perMinuteMax: ['每分钟上限（0=不限）', 'Per minute max (0 = unlimited)'],
  roleUser: ['普通用户', 'User'],
  roleAgent: ['在线客服', 'Support agent'],
  roleAdmin: ['管理员', 'Admin'],
  roleSupervisor: ['机构主管', 'Supervisor'],
  roleMerchant: ['语言机构', 'Institution'],

  baiduTitle: ['护照识别（多通道）', 'Passport OCR (multi-provider)'],
  passportProvidersTitle: ['调用优先级', 'Provider priority'],
  passportProvidersHint: [
    '按顺序尝试；额度不足或欠费自动切下一家。剩余次数为本平台估算，以各云控制台为准。',
    'Tried in order; auto-failover on quota/billing errors. Remaining counts are estimates.',
  ],
  passportQuotaRefresh: ['刷新额度', 'Refresh quota'],
  passportMoveUp: ['上移', 'Up'],
  passportMoveDown: ['下移', 'Down'],
  passportMonthUsed: ['本月成功', 'Month OK'],
  passportTotalUsed: ['累计成功', 'Lifetime OK'],
  passportProviderBaidu: ['百度', 'Baidu'],
  passportProviderTencent: ['腾讯云', 'Tencent'],
  passportProviderAliyun: ['阿里云', 'Aliyun'],
  passportDailyMax: ['每日识别上限（0=不限）', 'Daily recognition limit (0 = unlimited)'],
  passportPerMinuteMax: ['每分钟识别上限（0=不限）', 'Per minute recognition limit (0 = unlimited)'],

  idcardTitle: ['百度身份证识别', 'Baidu ID card OCR'],
  idcardDailyMax: ['每日识别上限（0=不限）', 'Daily recognition limit (0 = unlimited)'],
  idcardPerMinuteMax: ['每分钟识别上限（0=不限）', 'Per minute recognition limit (0 = unlimited)'],

  keyKeepPlaceholder: ['留空表示不修改', 'Leave blank to keep unchanged'],
  keyEmptyPlaceholder: ['未配置则使用环境变量', 'Uses env if empty'],
  tencentSecretId: ['SecretId', 'SecretId'],
  tencentSecretKey: ['SecretKey', 'SecretKey'],
  tencentRegion: ['地域', 'Region'],
  aliyunAccessKeyId: ['AccessKeyId', 'AccessKeyId'],
  aliyunAccessKeySecret: ['AccessKeySecret', 'AccessKeySecret'],
  saveOk: ['系统设置已保存', 'Settings saved'],

  phoneReverifyTitle: ['手机号验证宽限期', 'Phone verification grace period'],
  phoneReverifyDesc: [
    '固定截止日期（含当日）；到期前仅提示，到期后限制部分功能',
    'Fixed end date (inclusive). Banner before deadline; restrictions after.',
  ],
  phoneReverifyDeadline: ['宽限期截止日', 'Grace period ends'],
  phoneReverifyDeadlineEmpty: ['请选择日期', 'Pick a date'],
  phoneReverifyDeadlineClear: ['清除日期', 'Clear date'],

  smsTitle: ['短信验证码限流', 'SMS code rate limit'],
  smsDesc: [
    '控制发送频率以节省阿里云短信额度、防止恶意刷取',
    'Control send frequency to save Aliyun SMS quota and block abuse',
  ],
  smsUsageHour: ['本小时已发', 'Sent this hour'],
  smsUsageToday: ['今日已发', 'Sent today'],
  smsCodeTtlSec: ['验证码有效期（秒，300=5分钟 / 600=10分钟）', 'Code validity (sec, 300=5min / 600=10min)'],
  smsCooldownSec: ['同号发送间隔（秒）', 'Per-number interval (sec)'],
  smsPerHour: ['每号每小时上限', 'Per number / hour'],
  smsPerDay: ['每号每日上限', 'Per number / day'],
  smsIpPerHour: ['每 IP 每小时上限', 'Per IP / hour'],
  smsHint: [
    '在此设置为 App 端第一道限流；建议阿里云仍保留略高的硬上限作兜底，不要完全取消。间隔设为 0 表示不限制发送间隔。',
    'This is the app-side first line of defense. Keep a slightly higher hard cap on Aliyun as a backstop rather than removing it. Set interval to 0 to disable the cooldown.',
  ],

  translateTitle: ['评价自动翻译', 'Review auto-translate'],
  translateDesc: [
    '审核通过后自动中英互译；可一键关闭并限制日/月字符额度',
    'Translate reviews after approval; toggle off and set daily/monthly character caps',
  ],
  translateDailyChars: ['每日字符上限', 'Daily character limit'],
  translateMonthlyChars: ['每月字符上限', 'Monthly character limit'],
  translateUsedToday: ['今日已用字符', 'Used today'],
  translateUsedMonth: ['本月已用字符', 'Used this month'],
  translateProviders: ['渠道密钥（服务端 .env）', 'Provider keys (server .env)'],
  translatePaidEnabled: ['允许超额付费（默认关）', 'Allow paid overage (off by default)'],
  translateHint: [
    '密钥只在服务器环境变量配置。渠道顺序：腾讯 → 阿里。付费开关请保持关闭，超额后仅暂停机译。',
    'Keys stay in server env only. Order: Tencent → Aliyun. Keep paid off so over-quota only pauses auto-translate.',
  ],

  clearCsChatTitle: ['清空聊天记录', 'Clear chat history'],
  clearCsChatDesc: [
    '删除所有用户与平台/机构/运动客服的全部会话与消息，并清除 OSS 聊天媒体（含 chat/ 及历史 cs/ 目录），不可恢复',
    'Remove all support conversations and messages, and delete chat media on OSS (chat/ and legacy cs/). Cannot be undone.',
  ],
  clearCsChatBtn: ['清空聊天记录', 'Clear all chat history'],
  clearCsChatRunning: ['清空中…', 'Clearing…'],
  clearCsChatConfirmTitle: ['确认清空全部客服聊天？', 'Clear all support chat?'],
  clearCsChatConfirmBody: [
    '将永久删除平台客服、机构客服、运动客服的全部会话与消息（含图片/语音/视频记录），并删除 OSS 上 chat/ 目录及历史 cs/ 目录中的聊天媒体文件。客服账号、排班与快捷回复不会删除。',
    'This permanently deletes every platform, institution, and sports support conversation and message (including images, audio, and video), and removes chat media under OSS chat/ and legacy cs/ folders. Agent accounts, schedules, and quick replies are kept.',
  ],
  clearCsChatOk: ['已清空', 'Cleared'],
  clearCsChatOkDetail: [
    '已删除 {conversations} 个会话、{messages} 条消息；OSS 文件 {ossObjects} 个，本地聊天媒体 {localCsFiles} 个',
    'Removed {conversations} conversations and {messages} messages; {ossObjects} OSS file(s), {localCsFiles} local chat media file(s)',
  ],

  clearAuditTitle: ['清空所有审核记录', 'Clear all audit records'],
  clearAuditDesc: [
    '删除工作台相关的全部审核数据（用户评价/追评、机构与 Hub 上架提审痕迹含已通过记录、教材审核、标语审核、身份证申诉等），不可恢复。已发布正文保留',
    'Delete all workbench audit data (user reviews/follow-ups, listing audits including approved records, teaching-material and slogan reviews, ID-card appeals). Published content is kept. Cannot be undone.',
  ],
  clearAuditBtn: ['清空所有审核记录', 'Clear all audit records'],
  clearAuditRunning: ['清空中…', 'Clearing…'],
  clearAuditConfirmTitle: ['确认清空全部审核记录？', 'Clear all audit records?'],
  clearAuditConfirmBody: [
    '将永久删除全部用户评价、追评、教材/标语审核、身份证申诉，并清除上架审核全部痕迹（待审、驳回、已通过列表）。已发布正文保留，评分将重置。此操作不可恢复。',
    'This permanently deletes all user reviews, follow-ups, teaching-material/slogan reviews, and ID-card appeals, and clears all listing audit traces (pending, rejected, approved lists). Published content is kept; ratings reset. Cannot be undone.',
  ],
  clearAuditOk: ['已清空审核记录', 'Audit records cleared'],
  clearAuditOkDetail: [
    '评价 {userReviews}、追评 {reviewFollowups}、教材 {teachingMaterialReviews}、标语 {sloganTagReviews}、申诉 {idCardAppeals}；上架痕迹 {institutionsPendingCleared}（其中已通过 {institutionsApprovedAuditCleared}）、Hub {hubPendingCleared}',
    'Reviews {userReviews}, follow-ups {reviewFollowups}, materials {teachingMaterialReviews}, slogans {sloganTagReviews}, appeals {idCardAppeals}; listing traces {institutionsPendingCleared} (approved {institutionsApprovedAuditCleared}), hubs {hubPendingCleared}',
  ],

  clearAssessmentTitle: ['清空所有评测记录', 'Clear all assessment results'],
  clearAssessmentDesc: [
    '删除全部用户的 CEFR 评测历史结果，学习者档案与题库保留，不可恢复',
    'Delete every user’s CEFR assessment history. Learner profiles and the question bank are kept. Cannot be undone.',
  ],
  clearAssessmentBtn: ['清空所有评测记录', 'Clear all assessment results'],
  clearAssessmentRunning: ['清空中…', 'Clearing…'],
  clearAssessmentConfirmTitle: ['确认清空全部评测记录？', 'Clear all assessment results?'],
  clearAssessmentConfirmBody: [
    '将永久删除所有账号下的 CEFR 评测结果记录。家庭成员档案、题库与题带不会删除。此操作不可恢复。',
    'This permanently deletes all CEFR assessment result records for every account. Family profiles, the question bank, and bands are kept. Cannot be undone.',
  ],
  clearAssessmentOk: ['已清空评测记录', 'Assessment results cleared'],
  clearAssessmentOkDetail: ['已删除 {results} 条评测结果', 'Deleted {results} assessment result(s)'],

  clearContentTitle: ['清空所有收藏和历史记录', 'Clear all favorites and history'],
  clearContentDesc: [
    '删除全部用户的收藏与浏览历史云记录，机构与 Hub 内容保留，不可恢复',
    "Delete every user's cloud favorites and browse history. Institutions and Hub content are kept. Cannot be undone.",
  ],
  clearContentBtn: ['清空所有收藏和历史记录', 'Clear all favorites and history'],
  clearContentRunning: ['清空中…', 'Clearing…'],
  clearContentConfirmTitle: ['确认清空全部收藏和历史记录？', 'Clear all favorites and history?'],
  clearContentConfirmBody: [
    '将永久删除所有账号下的收藏与浏览历史云记录。机构与 Hub 内容本身不会删除。此操作不可恢复。',
    'This permanently deletes all cloud favorites and browse history for every account. Institutions and Hub content themselves are not deleted. Cannot be undone.',
  ],
  clearContentOk: ['已清空收藏和历史记录', 'Favorites and history cleared'],
  clearContentOkDetail: [
    '已删除收藏 {favorites} 条、浏览历史 {browseHistory} 条',
    'Deleted {favorites} favorite(s) and {browseHistory} browse record(s)',
  ],

  clearReviewsTitle: ['清空所有评价', 'Clear all reviews'],
  clearReviewsDesc: [
    '删除全部用户评价（我的评价：全部 / 待评价 / 待审核 / 已评价），含追评与投诉、Hub 评价；机构评分重置。不含教材/标语审核与提审痕迹',
    'Delete every user’s reviews (My Reviews: All / To review / Pending / Reviewed), including follow-ups, reports, and Hub reviews. Institution ratings reset. Teaching-material/slogan audits and pending submissions are kept.',
  ],
  clearReviewsBtn: ['清空所有评价', 'Clear all reviews'],
  clearReviewsRunning: ['清空中…', 'Clearing…'],
  clearReviewsConfirmTitle: ['确认清空全部评价？', 'Clear all reviews?'],
  clearReviewsConfirmBody: [
    '将永久删除全部用户评价、追评、投诉与 Hub 评价，并清除本机评价草稿。已支付未评价机构会出现在「待评价」。机构正文保留，评分重置。此操作不可恢复。',
    'This permanently deletes all user reviews, follow-ups, reports, and Hub reviews, and removes local review drafts. Paid-but-unreviewed institutions will appear under “To review”. Institution content is kept; ratings reset. Cannot be undone.',
  ],
  clearReviewsOk: ['已清空全部评价', 'All reviews cleared'],
  clearReviewsOkDetail: [
    '机构评价 {userReviews}、Hub 评价 {hubReviews}、追评 {reviewFollowups}',
    'Institution reviews {userReviews}, Hub reviews {hubReviews}, follow-ups {reviewFollowups}',
  ],

  check: ['请检查：{caption}', 'Please check: {caption}'],
  translateKeys: ['腾讯{tencent} · 阿里{aliyun}', 'Tencent {tencent} · Aliyun {aliyun}'],
} satisfies MessageFamily
