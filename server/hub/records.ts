import type { HubItem } from '@/model/hub/hub-items'
import { defineCollection } from '../core/documents'

export type StoredHubItem = Omit<HubItem, 'id'>

export const HubItems = defineCollection<StoredHubItem>('hub-items', ['module', 'sub_category', 'status'])
