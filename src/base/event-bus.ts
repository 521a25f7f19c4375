/**
 * The app's event bus. Every event of the app stands in `AppEvents` with its payload,
 * so that a misspelled name or a wrong payload does not compile.
 */
export interface AppEvents {
  /** The session began, ended, or its user changed in a way that pages show. */
  'account-changed': { user: Record<string, unknown> | null; role: string | null }
  /** An account was deleted, and with it what this phone has stored of it. */
  account_data_forgotten: { uid: number | string }
  /** The new locale code. */
  'app-locale-changed': string
  /** The effective read region, "cn" or "intl". */
  media_region_changed: string
  MEDIA_SRC_CACHE_SEEDED: { variant: string }
  /** The text of each tab's badge, empty where there is none. */
  APP_TAB_BAR_BADGES: string[]
  TAB_ENTER_MSG_HUB_LIST: void
  OPEN_PENDING_PLATFORM_CS: void
  OPEN_PENDING_CONVERSATION: void
  OPEN_SYSTEM_MESSAGES: void
  PUSH_MESSAGE_RECEIVED: { eventType: 'receive' | 'click'; data: unknown }
  SYSTEM_UNREAD_UPDATED: { systemUnread: number }
  ADMIN_AUDIT_COUNTS_UPDATED: Record<string, unknown>
  MDAC_SUBMIT_PENDING_COUNT_UPDATED: number
  /** Only told: no page listens at present. */
  APPEAL_PENDING_COUNT_UPDATED: number
  /** `id` is null when the change is not about one institution. */
  institutions_list_changed: { id: number | null }
  institution_review_stats_changed: {
    id: number
    reviewCount: number
    rating: number | null
    displayRating: number | null
  }
  home_network_recovered: void
  /** A school slides over the home list, which is no navigation for the page stack. */
  home_institution_opened: void
  enrollment_list_changed: void
  /** Favourites or browse history: by the person, or by what another phone has sent. */
  content_records_changed: 'fav' | 'history'
  pending_reviews_synced: { items: unknown[]; pendingWipeAt: number }
  'schedule-swipe-close-all': void
  /** The page of the security check has closed: with its result, or with "". Only told, as the page answers its opener itself. */
  aliyun_captcha_ok: { captchaVerifyParam: string }
}

type Listener<T> = (payload: T) => void

export class EventBus<Events> {
  private listeners = new Map<keyof Events, Set<Listener<never>>>()

  /** Calls `listener` on every event until the returned function is called. */
  on<K extends keyof Events>(event: K, listener: Listener<Events[K]>): () => void {
    const set = this.listeners.get(event) ?? new Set()
    this.listeners.set(event, set.add(listener))
    return () => this.off(event, listener)
  }

  off<K extends keyof Events>(event: K, listener: Listener<Events[K]>): void {
    this.listeners.get(event)?.delete(listener)
  }

  hasListener(event: keyof Events): boolean {
    return Boolean(this.listeners.get(event)?.size)
  }

  /** Calls the listeners in the order in which they came; one that throws does not stop the others. */
  emit<K extends keyof Events>(event: K, ...payload: Events[K] extends void ? [] : [Events[K]]): void {
    for (const listener of [...(this.listeners.get(event) ?? [])]) {
      try {
        ;(listener as Listener<unknown>)(payload[0])
      } catch (error) {
        console.error(`[event-bus] listener of "${String(event)}" failed`, error)
      }
    }
  }
}

export const appEventBus = new EventBus<AppEvents>()
