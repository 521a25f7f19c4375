/** What the server answers about services. The app's calls and the server's routes are both checked against these. */
import type { HubItem } from './hub-items'

export interface HubListAnswer {
  list: HubItem[]
}

export interface HubItemAnswer {
  item: HubItem
}

/** The items whose chats the caller answers. */
export interface SportCsHubsAnswer {
  list: { id: number; title: string; subCategory: string }[]
}
