import type { MessageFamily } from '../family'

/** Family account: invite codes, shared access, unbinding. */
export const spouse = {
  title: ['家庭账号绑定', 'Family Account'],
  sub: ['绑定后双方可实时查看孩子档案', 'Both spouses can view child profiles in real time'],
  loading: ['加载中…', 'Loading…'],
  inviteCode: ['邀请码', 'Invite Code'],
  qrTip: ['扫一扫上方码可快速绑定', 'Scan the code above to bind quickly'],
  inviteCountdown: ['请配偶在 10 分钟内填入 · 剩余 {time}', 'Spouse must enter within 10 min · {time} left'],
  inviteActive: ['邀请码有效中', 'Invite code active'],
  inviteCreate: ['邀请家庭成员共同查看档案', 'Invite family member to view profiles'],
  redeemCode: ['填入邀请码', 'Enter Invite Code'],

  coViewRequest: ['{nick} 请求共同查看档案（身份证 {id}）', '{nick} requests shared access (ID {id})'],
  accept: ['接受', 'Accept'],
  reject: ['拒绝', 'Decline'],

  redeemTitle: ['填入邀请码', 'Enter Invite Code'],
  codePlaceholder: ['6位邀请码', '6-character code'],
  confirmBind: ['确认绑定', 'Confirm Bind'],
  familyMember: ['家庭成员', 'Family member'],

  inviteRegenHint: ['邀请码剩余时间低于5分钟方可重新生成', 'Regenerate when less than 5 minutes remain'],
  inviteGenerated: ['邀请码已生成', 'Invite code created'],
  enterSixCode: ['请输入6位邀请码', 'Enter a 6-character code'],
  bindSuccess: ['绑定成功', 'Bound successfully'],
  unbound: ['已解除绑定', 'Unbound'],
  acceptedAndBound: ['已接受并绑定', 'Accepted and bound'],

  errInviteNotFound: ['邀请码不存在', 'Invite code not found'],
  errInviteExpired: ['邀请码已过期，请让对方重新生成', 'Code expired — ask them to generate a new one'],
  errInviteUsed: ['邀请码已被使用', 'Invite code already used'],
  errAlreadyBound: ['已绑定配偶或对方已绑定他人', 'Already bound or partner bound to someone else'],
  errGenderMismatch: [
    '性别不符合：男方只能邀请女方，女方只能邀请男方',
    'Gender mismatch: male can only invite female and vice versa',
  ],
  errNeedAdultProfile: ['请先创建本人档案', 'Create your adult profile first'],
  errRegenTooSoon: ['邀请码剩余时间低于5分钟方可重新生成', 'Regenerate when less than 5 minutes remain'],
  errSelfBind: ['不能使用自己的邀请码', 'Cannot use your own invite code'],
} satisfies MessageFamily
