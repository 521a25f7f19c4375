import { ref } from 'vue'
import { writeLogLine } from '@/base/log'
import type { MessageKey } from '@/locale/lookup'
import { canScriptWebPage, findWebView, type ChildWebView } from '@/phone/device/web-view'
import { usePage, usePageTimers } from '@/phone/pages'
import { clearMdacPendingSubmit, loadMdacPendingSubmit } from '@/records/arrival-card/drafts'
import { getUserOwnerKey } from '@/session/session-store'
import { MDAC_OFFICIAL_REGISTER_URL } from '../official-site'
import { buildFillScript, COMPAT_SCRIPT, DONE_PROBE, FORM_PROBE } from './page-scripts'
import { buildMdacAutofillPayload } from './payload'

export const AUTOFILL_TIPS = {
  opening: 'familyMdac.siteOpening',
  nothing: 'familyMdac.siteWithoutForm',
  impossible: 'familyMdac.siteNotInBrowser',
  filling: 'familyMdac.sitePrefilling',
  tried: 'familyMdac.sitePrefillTried',
  byHand: 'familyMdac.sitePrefillGaps',
  done: 'familyMdac.sitePrefilled',
} satisfies Record<string, MessageKey>

/** Injections, and looks for a web view that isn't there yet, count together. */
const MAX_ATTEMPTS = 12
const INJECT_EVERY_MS = 2800
const WATCH_EVERY_MS = 800

/** Writes the waiting form into the official page, which this page shows in its web view. */
export function useAutofill() {
  const page = usePage()
  const { later, every } = usePageTimers()
  const tip = ref<keyof typeof AUTOFILL_TIPS>('opening')
  const { origin } = new URL(MDAC_OFFICIAL_REGISTER_URL)
  const owner = getUserOwnerKey()
  let attempts = 0
  let wasThere = false
  let isOver = false
  /** The person has sent the form, so no tip holds any more. */
  const isSent = ref(false)
  let stopInjecting = () => {}

  function startCompatPolling(): void {
    const stop = every(() => {
      findWebView(page)
        ?.evaluate(COMPAT_SCRIPT)
        .catch(error => writeLogLine('warn', 'mdac-webview', 'compat inject', error))
    }, 150)
    later(stop, 9000)
  }

  async function inject(child: ChildWebView, fillScript: string): Promise<void> {
    if (++attempts >= 3) tip.value = 'tried'
    try {
      // The script holds the passport, so another page doesn't even get to see it.
      if ((await child.evaluate('location.origin')) !== origin || getUserOwnerKey() !== owner) return
      await child.evaluate(COMPAT_SCRIPT)
      await child.evaluate(fillScript)
      const filled = await child.evaluate(DONE_PROBE)
      if (filled !== 'all' && filled !== 'rest') return
      tip.value = filled === 'all' ? 'done' : 'byHand'
      isOver = true
      clearMdacPendingSubmit(owner)
      stopInjecting()
      watchForm()
    } catch (error) {
      writeLogLine('warn', 'mdac-webview', 'inject', error)
    }
  }

  function watchForm(): void {
    const stop = every(async () => {
      const isShown = await findWebView(page)
        ?.evaluate(FORM_PROBE)
        .catch(() => false)
      if (isShown) return
      isSent.value = true
      stop()
    }, WATCH_EVERY_MS)
  }

  function injectOnceThere(fillScript: string, delayMs: number): void {
    later(() => {
      if (isOver) return
      const child = findWebView(page)
      wasThere = child !== undefined
      if (child) void inject(child, fillScript)
      else if (attempts++ < MAX_ATTEMPTS) injectOnceThere(fillScript, Math.min(delayMs + 400, 2400))
      else tip.value = 'byHand'
    }, delayMs)
  }

  function startAutofill(): void {
    startCompatPolling()
    const form = loadMdacPendingSubmit(owner)
    tip.value = !form ? 'nothing' : canScriptWebPage(origin) ? 'filling' : 'impossible'
    if (!form || tip.value === 'impossible') return
    const fillScript = buildFillScript(origin, buildMdacAutofillPayload(form))
    injectOnceThere(fillScript, 600)
    stopInjecting = every(() => {
      if (attempts >= MAX_ATTEMPTS) return stopInjecting()
      const child = findWebView(page)
      if (child) void inject(child, fillScript)
      // The page has led on to another site.
      else if (wasThere && ++attempts >= 3) tip.value = 'byHand'
    }, INJECT_EVERY_MS)
  }

  return { tip, isSent, startAutofill }
}
