/** The open pages, kept for a reload. */
import type { Page } from './types'

const KEY = 'tarnwell_pages'

/** A tab page acts on its query when it is opened with one, and not again after a reload. */
export function saveStack(stack: readonly Page[]): void {
  const urls = stack.map(({ route, url }) => (route.tab === undefined ? url : `/${route.path}`))
  try {
    sessionStorage.setItem(KEY, JSON.stringify(urls))
  } catch {
    // Without it a reload opens the address alone.
  }
}

export function readSavedStack(): unknown[] {
  try {
    const urls: unknown = JSON.parse(sessionStorage.getItem(KEY) ?? '[]')
    return Array.isArray(urls) ? urls : []
  } catch {
    return []
  }
}
