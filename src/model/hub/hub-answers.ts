/** What the server answers about services. The app's calls and the server's routes are both checked against these. */
import type { BilingualOption } from '../institution/options'
import type { HubItem } from './hub-items'

export interface HubListAnswer {
  list: HubItem[]
}

export interface HubItemAnswer {
  item: HubItem
}

/** Regions and slogan tags that staff keep for a section. */
export interface HubAppOptions {
  regionOptions: BilingualOption[]
  homeSloganTagOptions: BilingualOption[]
}

/** The items whose chats the caller answers. */
export interface SportCsHubsAnswer {
  list: { id: number; title: string; subCategory: string }[]
}
