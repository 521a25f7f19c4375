import type { App } from 'vue'
import { t } from '@/locale/lookup'
import { onUnhandledFailure, PageNotLoaded } from '@/phone/failure'
import { showToast } from '@/phone/layers/feedback'

/** Tells the person when a page's code can't be loaded and whoever asked for the page doesn't handle that. */
export function reportFailedNavigations(app: App): void {
  onUnhandledFailure(report)
  // Vue catches what an event handler or a hook rejects with, so the browser never sees it as unhandled.
  app.config.errorHandler = error => {
    if (!report(error)) console.error(error)
  }
}

function report(error: unknown): boolean {
  if (!(error instanceof PageNotLoaded)) return false
  showToast(t('common.loadFailed'))
  return true
}
