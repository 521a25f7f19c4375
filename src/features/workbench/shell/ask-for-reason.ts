import { REJECT_REASON_LENGTH } from '@/model/institution/audit/rejection'
import { askForText } from '@/phone/layers/feedback'

/** The workbench speaks Chinese in every language of the app. */
export const CHINESE_BUTTONS = { confirmText: '确定', cancelText: '取消' }

export const askForReason = (entry: string, title: string, placeholder: string): Promise<string | null> =>
  askForText({ ...CHINESE_BUTTONS, title, placeholder, maxLength: REJECT_REASON_LENGTH, about: entry })
