/*
 * Gives the shape in which demo hub items are written down, before itemOf turns them into full
 * records.
 */
import type { HubItem } from '@/model/hub/hub-items'
import type { HubSub } from '@/model/hub/hub-tables'
import type { Texts } from '../../core/problem'
import type { Scene } from '../schools/pictures'

export interface HubPlan {
  readonly title: Texts
  readonly subtitle?: string
  /** The first one is the cover. */
  readonly pictures: readonly Scene[]
  readonly price?: string
  readonly region: string
  readonly tags?: readonly string[]
  /**
   * Left out when not recommended; itemOf then stores false.
   */
  readonly isRecommended?: true
  readonly content: HubItem['content']
}

/** By kind, and by id. */
export type HubPlans = Readonly<Partial<Record<HubSub, Readonly<Record<number, HubPlan>>>>>
