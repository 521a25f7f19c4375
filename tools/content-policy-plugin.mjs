/**
 * Tells browsers what the built app may load, so that no picture, script or form of a stranger gets into it. The rule stands
 * in the page itself, since a phone that has kept the app starts without asking the server.
 */
import { createHash } from 'node:crypto'

/** @returns {import('vite').Plugin} */
export function contentPolicy() {
  let apiBase = ''
  let hasDevPages = false
  return {
    name: 'tarnwell-content-policy',
    apply: 'build',
    configResolved({ env }) {
      apiBase = String(env.VITE_API_BASE_URL ?? '')
      hasDevPages = env.VITE_DEV_PAGES === 'on'
    },
    transformIndexHtml: {
      order: 'post',
      handler: page => [
        {
          tag: 'meta',
          injectTo: 'head-prepend',
          attrs: { 'http-equiv': 'Content-Security-Policy', content: policyFor(page, apiBase, hasDevPages) },
        },
      ],
    },
  }
}

/**
 * @param {string} page
 * @param {string} apiBase
 * @param {boolean} hasDevPages
 */
function policyFor(page, apiBase, hasDevPages) {
  const inline = [...page.matchAll(/<script>(.*?)<\/script>/gs)].map(([, code]) => `'sha256-${hashOf(code ?? '')}'`)
  // Another server may keep its files at any place.
  const files = ["'self'", 'data:', 'blob:', ...(apiBase ? [new URL(apiBase).origin, 'https:'] : [])]
  const rules = {
    'default-src': ["'self'"],
    // The recorder's own code comes as a "blob:".
    'script-src': ["'self'", 'blob:', ...inline],
    'style-src': ["'self'", "'unsafe-inline'"],
    'img-src': files,
    'media-src': files,
    'font-src': ["'self'", 'data:'],
    // One of the pages for trying calls any server of this machine.
    'connect-src': [...files, 'ws:', 'wss:', ...(hasDevPages ? ['http://127.0.0.1:*'] : [])],
    // Maps and official sites stand in frames that can do nothing to the app.
    'frame-src': ["'self'", 'http:', 'https:'],
    'object-src': ["'none'"],
    'base-uri': ["'self'"],
    'form-action': ["'self'"],
  }
  return Object.entries(rules)
    .map(([name, sources]) => [name, ...sources].join(' '))
    .join('; ')
}

/** @param {string} code */
function hashOf(code) {
  return createHash('sha256').update(code).digest('base64')
}
