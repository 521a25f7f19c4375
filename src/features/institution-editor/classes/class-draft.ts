/** A class as the first tab of its form holds it. */
import { t, type MessageKey } from '@/locale/lookup'
import type { ClassConfig } from '@/model/classes/classes'
import type { BilingualText } from '@/ui/editing/bilingual-text'

export interface ClassDraft {
  name: BilingualText
  /** 0 is no limit. */
  minAge: number
  maxAge: number
  minCount: number
  maxCount: number
  linkedScheduleKey: string
  textbookName: string
}

/** The pickers go this far. What a class can hold is less: `updateClassConfig` caps it. */
export const MAX_PICKED = 50

export const CLASS_NAME_PRESETS = [
  { title: 'instEdit.detailClassPresetKids', nameEn: 'Kids class', maxCount: 6, minAge: 3, maxAge: 12 },
  { title: 'instEdit.detailClassPresetTeens', nameEn: 'Teen class', maxCount: 8, minAge: 13, maxAge: 17 },
  { title: 'instEdit.detailClassPresetAdults', nameEn: 'Adult class', maxCount: 10, minAge: 18, maxAge: 60 },
] as const satisfies readonly ({ title: MessageKey; nameEn: string } & Partial<ClassDraft>)[]

/** Without a class, the draft of a new one. */
export function classDraftOf(stored?: ClassConfig): ClassDraft {
  return {
    name: { zh: stored?.label ?? '', en: stored?.labelEn ?? '' },
    minAge: stored?.minAge ?? 0,
    maxAge: stored?.maxAge ?? 0,
    minCount: stored?.minCount ?? 1,
    maxCount: stored?.maxCount ?? 8,
    linkedScheduleKey: stored?.linkedScheduleKey ?? '',
    textbookName: stored?.textbook.added ? stored.textbook.name : '',
  }
}

export function withPreset(draft: ClassDraft, preset: (typeof CLASS_NAME_PRESETS)[number]): ClassDraft {
  const { title, nameEn, ...limits } = preset
  return { ...draft, ...limits, name: { zh: t(title), en: nameEn } }
}

const OTHER_END = { minAge: 'maxAge', maxAge: 'minAge', minCount: 'maxCount', maxCount: 'minCount' } as const

/** Sets one end of a range, and takes the other end along where it would be passed. */
export function withLimit(draft: ClassDraft, limit: keyof typeof OTHER_END, value: number): ClassDraft {
  const other = OTHER_END[limit]
  const isPassed =
    value > 0 && draft[other] > 0 && (limit.startsWith('min') ? value > draft[other] : value < draft[other])
  return { ...draft, [limit]: value, ...(isPassed && { [other]: value }) }
}
