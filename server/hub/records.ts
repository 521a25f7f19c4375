import type { HubItem } from '@/model/hub/hub-items'
import { defineCollection } from '../core/documents'

export interface StoredHubItem extends Omit<HubItem, 'id'> {
  /** Where restoring takes it back to. */
  statusBeforeDeletion?: HubItem['status']
}

export const HubItems = defineCollection<StoredHubItem>('hub-items', ['module', 'sub_category', 'status'])
