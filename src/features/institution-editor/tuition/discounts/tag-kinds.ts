/** The two tags of a discount, by the field that names them: its season, and what kind of offer it is. */
import type { MessageKey } from '@/locale/lookup'
import {
  BUILTIN_DISCOUNT_TAGS,
  BUILTIN_OFFER_TAGS,
  normalizePromoTagList,
  type DiscountTag,
} from '@/model/tuition/discount-tags'
import type { BilingualText } from '@/ui/editing/bilingual-text'
import { REGION_LIBRARY, type LibraryKind } from '@/ui/editing/libraries/library-kinds'

export type TagField = 'tagId' | 'offerTagId'

interface TagKind {
  /** The first one is what a discount falls back to. */
  builtins: readonly DiscountTag[]
  label: MessageKey
  manageLabel: MessageKey
  library: LibraryKind
}

const libraryTitled = (title: MessageKey): LibraryKind => ({
  title,
  subtitle: REGION_LIBRARY.subtitle,
  newLabel: 'instEdit.tagNewLabel',
  existing: 'instEdit.tuitionDiscountTagExisting',
  empty: 'instEdit.tagListEmpty',
  editTitle: 'instEdit.tuitionDiscountTagEditTitle',
  placeholders: {
    zh: 'instEdit.tagZhPlaceholder',
    en: 'instEdit.tagEnPlaceholder',
    enWhenEdited: 'instEdit.tagEnPlaceholder',
  },
  limits: { zh: 32, en: 48 },
  nameMissing: 'instEdit.tuitionDiscountTagAddEmpty',
  nameMissingWhenEdited: 'instEdit.tuitionDiscountTagAddEmpty',
  hasFixedOrder: true,
})

export const TAG_KINDS: Record<TagField, TagKind> = {
  tagId: {
    builtins: BUILTIN_DISCOUNT_TAGS,
    label: 'instEdit.tuitionDiscountTagPick',
    manageLabel: 'instEdit.tuitionDiscountTag',
    library: libraryTitled('instEdit.tuitionDiscountTagManageTitle'),
  },
  offerTagId: {
    builtins: BUILTIN_OFFER_TAGS,
    label: 'instEdit.tuitionDiscountOfferTag',
    manageLabel: 'instEdit.tuitionDiscountOfferTagManage',
    library: libraryTitled('instEdit.tuitionDiscountOfferTagManageTitle'),
  },
}

/**
 * The library with a tag renamed, or without an `id` with a new one at its end. A built-in tag enters it when it is
 * first renamed. Null when there is no room.
 */
export function withTag(
  field: TagField,
  library: readonly DiscountTag[],
  { zh, en }: BilingualText,
  id = '',
): DiscountTag[] | null {
  const named = { id, label: zh || en, labelEn: en }
  const isStored = library.some(tag => tag.id === id)
  const wanted = isStored ? library.map(tag => (tag.id === id ? named : tag)) : [...library, named]
  const kept = normalizePromoTagList(wanted, TAG_KINDS[field].builtins)
  return kept.length === wanted.length ? kept : null
}
