/**
 * The two views of other features that administrators have in the messages tab. Each is loaded when its section first
 * opens, is created with `embedded` set, and is kept from then on. It fills a box that scrolls and has room for the tab
 * bar at its end. What it must offer with `defineExpose` stands below.
 */
import type { Component } from 'vue'

export interface DockedView {
  /** Called each time the section comes into sight. */
  pageActivated(): unknown
  /** When the section or the tab is left. */
  pageDeactivated?(): unknown
  /** Right after the first `pageActivated` of an opened section. */
  focusPendingWorkSection?(): unknown
  /** The back key goes to these two in turn; true means that it was used. */
  handleMediaBackPress?(): boolean
  handleSessionBackPress?(): boolean
}

type Load<View> = () => Promise<{ default: Component & (new () => View) }>

export const dockedViews: {
  /** `AdminWorkbench` */
  workbench: Load<Required<DockedView>>
  /** `AdminMdacSubmit`, the assisted arrival cards. */
  mdac: Load<DockedView>
} = {
  workbench: () => import('@/features/workbench/AdminWorkbench.vue'),
  mdac: () => import('@/features/arrival-card/AdminMdacSubmit.vue'),
}
