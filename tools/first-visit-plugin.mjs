/**
 * Lets the start page ask early for what the home tab needs. Else a start waits for the start's code, then for the tab's
 * code, and on a first visit then for the list of schools, one after the other.
 */

/** @returns {import('vite').Plugin} */
export function firstVisit() {
  let apiBase = ''
  return {
    name: 'tarnwell-first-visit',
    apply: 'build',
    configResolved({ env }) {
      apiBase = String(env.VITE_API_BASE_URL ?? '').replace(/\/+$/, '')
    },
    transformIndexHtml: {
      order: 'post',
      handler(_page, { bundle = {} }) {
        const chunks = Object.values(bundle).filter(file => file.type === 'chunk')
        const home = chunks.filter(
          ({ name, facadeModuleId }) => name === 'home' || facadeModuleId?.endsWith('/home/HomePage.vue'),
        )
        const scripts = new Set(home.flatMap(({ fileName, imports }) => [fileName, ...imports]))
        const styles = home.flatMap(chunk => [...(chunk.viteMetadata?.importedCss ?? [])])
        const list = `${apiBase}/institutions/public?cards=1&top=1`
        const code = [
          ...[...scripts].map(preloadOf),
          ...styles.map(fileName => ({ rel: 'preload', as: 'style', href: `/${fileName}` })),
        ]
        const start = chunks.filter(({ isEntry }) => isEntry).flatMap(({ imports }) => imports)
        return [{ tag: 'script', injectTo: 'head-prepend', children: scriptFor(list, start.map(preloadOf), code) }]
      },
    },
  }
}

/** @param {string} fileName */
const preloadOf = fileName => ({ rel: 'modulepreload', href: `/${fileName}` })

/**
 * Not for a link to another page. A phone that has been here has a list and the code, which it then reads at once.
 *
 * On a first visit the tab's code follows when part of the start's code is there. On a slow line it would otherwise hold up
 * the rest of it, which can run while it comes. The first picture follows when the tab's style is there, the last and
 * smallest of those files: it is needed last.
 * @param {string} list
 * @param {object[]} start
 * @param {object[]} code
 */
function scriptFor(list, start, code) {
  return `if (location.pathname === '/' && !location.hash) {
  const ask = link => new Promise(end =>
    document.head.append(Object.assign(document.createElement('link'), link, { onload: end, onerror: end })))
  const askForAll = links => links.map(link => ask({ ...link, crossOrigin: '' }))
  const askForCode = () => askForAll(${JSON.stringify(code)})
  if (navigator.serviceWorker?.controller) askForCode()
  else {
    const schools = window.earlyAnswer = fetch(${JSON.stringify(list)}, { signal: AbortSignal.timeout(15_000) })
      .then(answer => answer.json())
      .catch(() => ({}))
    Promise.all(askForAll(${JSON.stringify(start)}))
      .then(() => askForCode().at(-1))
      .then(() => schools)
      .then(({ firstCover }) => firstCover && ask({ rel: 'preload', as: 'image', href: firstCover.shown }))
  }
}`
}
