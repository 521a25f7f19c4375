import { reviewRejectReasonLabel } from '@/model/reviews/reject-reasons'
import type { Texts } from '../core/problem'
import type { Review } from './records'

/** By code. What a moderator has typed stays as it is. */
const ENGLISH: Readonly<Record<number, string>> = {
  1: 'Contains insults, swearing or personal attacks',
  2: 'Gives away personal details (phone, address, ID, name)',
  3: 'Contains advertising, links, QR codes or promotion',
  4: 'Contains political, sexual, violent or illegal content',
  5: 'Is untrue, malicious or made up',
  6: 'Is not about the service or the course',
  7: 'Has no real content, or is spam',
  9: 'Is AI-generated or copied from others',
  10: 'The stars contradict the words',
}

/** Why a review or a follow-up was rejected, for its author. */
export function rejectReasonOf(rejected: Pick<Review, 'rejectReasonCode' | 'rejectReasonCustom'>): Texts {
  const label = reviewRejectReasonLabel(rejected.rejectReasonCode, rejected.rejectReasonCustom)
  return [label, ENGLISH[rejected.rejectReasonCode ?? 0] ?? label]
}
