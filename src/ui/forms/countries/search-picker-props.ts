/** What every picker with a search field can be told. */
export interface SearchPickerProps {
  placeholder?: string
  title?: string
  searchPlaceholder?: string
  searchHint?: string
  emptyText?: string
  /** The most rows of a search. */
  listLimit?: number
  /** For a field that is needed: true colours it as filled, false as missing. */
  filled?: boolean
  disabled?: boolean
  /** Without a box of its own: opened by `v-model:open`. */
  triggerless?: boolean
  /** A switch beside the title, bound by `v-model:visibility-show`. */
  showVisibilityToggle?: boolean
}

/** What a component round `MdacSearchPicker` hands on to it as attributes. */
export interface PassedOnProps extends SearchPickerProps {
  open?: boolean
  'onUpdate:open'?: (open: boolean) => void
  visibilityShow?: boolean
  'onUpdate:visibilityShow'?: (shows: boolean) => void
}
