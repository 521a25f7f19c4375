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
          ...[...scripts].map(fileName => ({ rel: 'modulepreload', href: `/${fileName}` })),
          ...styles.map(fileName => ({ rel: 'preload', as: 'style', href: `/${fileName}` })),
        ]
        return [{ tag: 'script', injectTo: 'head-prepend', children: scriptFor(list, code) }]
      },
    },
  }
}

/**
 * Not for a link to another page. A phone that has been here has a list and the code, which it then reads at once.
 *
 * On a first visit the tab's code follows the list. On a slow line it would otherwise hold up the start's code, which can run
 * meanwhile.
 * @param {string} list
 * @param {object[]} code
 */
function scriptFor(list, code) {
  return `if (location.pathname === '/' && !location.hash) {
  const ask = link => document.head.appendChild(Object.assign(document.createElement('link'), link))
  const askForCode = () => ${JSON.stringify(code)}.forEach(link => ask({ ...link, crossOrigin: '' }))
  if (navigator.serviceWorker?.controller) askForCode()
  else fetch(${JSON.stringify(list)}).then(answer => answer.json()).then(({ firstCover }) => firstCover?.shown, () => '').then(href => {
    askForCode()
    if (href) ask({ rel: 'preload', as: 'image', href })
  })
}`
}
