/** What lies over the pages at this moment. */
import { shallowReactive, shallowRef, type Component } from 'vue'

export interface OpenLayer {
  readonly id: number
  readonly component: Component
  readonly props: object
  /** Only an answer takes it away. */
  readonly stays: boolean
  readonly close: (result?: unknown) => void
}

export interface Notice {
  readonly text: string
  readonly icon?: 'success' | 'loading'
}

export const openLayers = shallowReactive<OpenLayer[]>([])
export const toast = shallowRef<Notice | null>(null)
/** Stands still in the middle and keeps every touch from what lies beneath. */
export const blocker = shallowRef<Notice | null>(null)
