/*
 * Keeps hub items, whose id comes from the collection, not from the record.
 */
import type { HubItem } from '../../src/model/hub-items'
import { defineCollection } from '../documents'

export type StoredHubItem = Omit<HubItem, 'id'>

export const HubItems = defineCollection<StoredHubItem>('hub-items', ['module', 'sub_category', 'status'])
