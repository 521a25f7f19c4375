/** Why a moderator rejects a review. */
import { toNumber, toText } from '@/base/fields'

interface RejectReason {
  code: number
  label: string
}

/** What a moderator chooses from. Number 8 stands for a reason that they type. */
export const REVIEW_REJECT_PRESETS: readonly RejectReason[] = [
  { code: 1, label: '包含辱骂、脏话、人身攻击或不文明用语' },
  { code: 2, label: '泄露个人隐私信息（电话、住址、证件、姓名等）' },
  { code: 3, label: '含广告、导流、外链、二维码、竞品推广' },
  { code: 4, label: '含政治、色情、暴力、违法、赌博等违规内容' },
  { code: 5, label: '内容虚假、恶意抹黑、捏造不实信息' },
  { code: 6, label: '内容与服务 / 课程无关，无参考价值' },
  { code: 7, label: '无实质内容、纯灌水、刷屏、乱码' },
  { code: 8, label: '手动输入驳回原因' },
]

/** Reasons that reviews may have, though nobody can choose them. */
const REVIEW_REJECT_EXTRA_LABELS: readonly RejectReason[] = [
  { code: 9, label: 'AI 生成、抄袭、搬运他人评价' },
  { code: 10, label: '评分与评价内容明显矛盾' },
  { code: 11, label: '其它' },
]

const TYPED_REASONS = [8, 11]

export function reviewRejectReasonLabel(code: unknown, custom: unknown = ''): string {
  const number = toNumber(code)
  const typed = number !== null && TYPED_REASONS.includes(number) ? toText(custom) : ''
  const reasons = [...REVIEW_REJECT_PRESETS, ...REVIEW_REJECT_EXTRA_LABELS]
  return typed || (reasons.find(reason => reason.code === number)?.label ?? '')
}
