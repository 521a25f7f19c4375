import { markRaw, reactive, shallowRef } from 'vue'
import { EventBus } from '@/base/event-bus'
import type { Page, PageChannel, PageHooks, PageMotion, PageRoute, PageUrl } from './types'
import { parseQuery } from './urls'

let lastId = 0

export function createPage(
  route: PageRoute,
  url: PageUrl,
  motion: PageMotion = route.motion ?? 'slide',
  isResumed = false,
): Page {
  let close = () => {}
  const closed = new Promise<void>(resolve => (close = resolve))
  const channel = Object.assign(new EventBus<Record<string, unknown>>(), { closed }) as PageChannel
  const hooks: PageHooks = {
    show: new Set(),
    hide: new Set(),
    unload: new Set([close]),
    back: new Set(),
    pullDown: new Set(),
    share: new Set(),
    scroll: new Set(),
  }
  return markRaw({
    id: ++lastId,
    route,
    url,
    query: parseQuery(url),
    motion,
    isResumed,
    channel,
    hooks,
    component: shallowRef(null),
    scroller: shallowRef(null),
    look: reactive<Page['look']>({
      title: '',
      classes: '',
      barColor: '',
      barBackground: '',
      refreshing: false,
      failed: false,
      front: false,
      covered: '',
      leaving: '',
    }),
  })
}
