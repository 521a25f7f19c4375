/** What `OptionLibraryDialog` says and allows for each library. An editor that differs spreads its own over these. */
import type { MessageKey } from '@/locale/lookup'
import { customCertItemKey, type CertTag } from '@/model/institution/certificates'
import type { AutoTagRule, BilingualOption } from '@/model/institution/options'
import type { BilingualText, Language } from '../bilingual-text'

export interface LibraryKind {
  title: MessageKey
  subtitle?: MessageKey
  newLabel: MessageKey
  /** Above the list. Without it the list has no head. */
  existing?: MessageKey
  /** With {n}. Without it the number is followed by a unit. */
  count?: MessageKey
  empty: MessageKey
  editTitle: MessageKey
  placeholders: Record<Language | 'enWhenEdited', MessageKey>
  limits: Record<Language, number>
  /** The boxes of a new entry that count their characters. */
  counted?: readonly Language[]
  /** The toast when a new entry has no name. */
  nameMissing: MessageKey
  /** Its rows have no arrows. */
  hasFixedOrder?: boolean
  /** The title of the question before a removal. Without it nothing is asked. */
  removeTitle?: MessageKey
  /** Follows that question. */
  removeNote?: MessageKey
  /** `NAME_MISSING` by default. */
  nameMissingWhenEdited?: MessageKey
  /** Each entry has one of these, a new one the first. */
  colors?: readonly { key: string; border: string }[]
  /** A row shows the other name where one is missing. */
  lendsNames?: boolean
  /** Rows are sorted by dragging too. */
  dragsRows?: boolean
}

export interface LibraryOption extends BilingualOption {
  colorKey?: string
  /** The colour of the dot before its names. */
  color?: string
}

/** An entry as it is typed. */
export interface OptionDraft extends BilingualText {
  dimension: AutoTagRule['dimension']
  colorKey?: string
}

export const NAME_MISSING: MessageKey = 'instEdit.optionNameMissing'

export const REGION_LIBRARY: LibraryKind = {
  title: 'instEdit.regionManageTitle',
  subtitle: 'instEdit.regionManageSub',
  newLabel: 'instEdit.regionNewLabel',
  existing: 'instEdit.regionExisting',
  empty: 'instEdit.regionEmpty',
  editTitle: 'instEdit.regionEditTitle',
  placeholders: {
    zh: 'instEdit.regionZhPlaceholder',
    en: 'instEdit.regionEnPlaceholder',
    enWhenEdited: 'instEdit.regionEnPlaceholder',
  },
  limits: { zh: 32, en: 48 },
  nameMissing: NAME_MISSING,
  removeTitle: 'instEdit.deleteRegion',
}

export const HOME_TAG_LIBRARY: LibraryKind = {
  title: 'instEdit.tagLibraryTitle',
  subtitle: 'instEdit.tagLibrarySubAdmin',
  newLabel: 'instEdit.tagNewLabel',
  existing: 'instEdit.tagExisting',
  count: 'instEdit.tagCount',
  empty: 'instEdit.tagListEmpty',
  editTitle: 'instEdit.tagEditTitle',
  placeholders: {
    zh: 'instEdit.tagZhPlaceholder',
    en: 'instEdit.tagEnPlaceholder',
    enWhenEdited: 'instEdit.tagEnEditPlaceholder',
  },
  limits: { zh: 10, en: 32 },
  counted: ['zh'],
  nameMissing: NAME_MISSING,
  removeTitle: 'instEdit.deleteTag',
}

export const CERT_LIBRARY: LibraryKind = {
  title: 'instEdit.detailCertCustomTitle',
  subtitle: 'instEdit.detailCertCustomSub',
  newLabel: 'instEdit.detailCertCustomNew',
  existing: 'instEdit.detailCertCustomExisting',
  empty: 'instEdit.detailCertCustomEmpty',
  editTitle: 'instEdit.detailCertEditTitle',
  placeholders: HOME_TAG_LIBRARY.placeholders,
  limits: { zh: 32, en: 64 },
  nameMissing: NAME_MISSING,
  removeTitle: HOME_TAG_LIBRARY.removeTitle,
}

export function certTagAsOption(tag: CertTag): BilingualOption {
  return { key: customCertItemKey(tag), zh: tag.label, en: tag.labelEn }
}

/** What a review rates; a slogan tag that is bound to one is given out by itself. */
export const DIMENSION_NAMES = {
  teachers: 'reviewWrite.dimTeachers',
  materials: 'reviewWrite.dimMaterials',
  students: 'reviewWrite.dimStudents',
  environment: 'reviewWrite.dimEnvironment',
} as const satisfies Record<Exclude<OptionDraft['dimension'], ''>, MessageKey>
