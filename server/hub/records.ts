import type { HubItem } from '@/model/hub/hub-items'
import { defineCollection } from '../core/documents'
import type { VersionMark } from '../core/versions'

export interface StoredHubItem extends Omit<HubItem, 'id' | 'revision' | 'review_figures'> {
  /** Where restoring takes it back to. */
  statusBeforeDeletion?: HubItem['status']
  version?: VersionMark
  submitted_by?: number
}

export const HubItems = defineCollection<StoredHubItem>('hub-items', [
  ['module', 'sub_category', 'status', 'has_pending'],
  'sub_category',
])
