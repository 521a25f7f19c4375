import type { MessageKey } from '@/locale/lookup'
import type { IconName } from '../icons/icon-names'

/** A row of `EntryRows`. */
export interface BackOfficeEntry {
  sign: { icon: IconName } | { emoji: string }
  title: MessageKey
  text: MessageKey
  open: () => unknown
}
