import { REJECT_REASON_LENGTH } from '@/model/institution/audit/rejection'
import { askForText } from '@/phone/layers/feedback'

/** The workbench speaks Chinese in every language of the app. */
export const CHINESE_BUTTONS = { confirmText: '确定', cancelText: '取消' }

interface ReasonQuestion {
  title: string
  /** What is refused, by the name that its card has. */
  text: string
  placeholder: string
}

export const askForReason = (entry: string, question: ReasonQuestion): Promise<string | null> =>
  askForText({ ...CHINESE_BUTTONS, ...question, maxLength: REJECT_REASON_LENGTH, about: entry })
