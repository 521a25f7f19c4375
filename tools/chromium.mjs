import { access } from 'node:fs/promises'
import { delimiter, join } from 'node:path'
import { PlainError, run } from './run.mjs'

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']
/** Without the fonts, Chinese and emoji are empty boxes on every screenshot. */
const DEBIAN_PACKAGES = ['chromium', 'fonts-noto-cjk', 'fonts-noto-color-emoji']

const DISABLED_FEATURES = [
  // Two pages of the browser's own address bar, drawn anew with every page that opens, take longer than the page.
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  // Playwright's own list is replaced by this one. This is what we need of it.
  'NetworkTimeServiceQuerying',
  'OptimizationHints',
  'PaintHolding',
  'PreconnectToSearch',
  'SuppressFullscreenFromUnfocusedView',
]

/** Chromium keeps to itself, also on a machine that reaches no outside network. */
const ARGS = [
  '--disable-quic',
  '--no-first-run',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
]

/**
 * How playwright-core launches the browser: the one that `findChromium` gives, else the one that it has installed.
 * @param {readonly string[]} [args]
 * @param {readonly string[]} [disabledFeatures]
 */
export async function chromiumOptions(args = [], disabledFeatures = []) {
  const features = [...DISABLED_FEATURES, ...disabledFeatures].join()
  return {
    executablePath: await findChromium(),
    channel: 'chromium',
    args: [...ARGS, `--disable-features=${features}`, ...args],
  }
}

/**
 * The browser of the setting TARNWELL_CHROMIUM, else one on PATH.
 * @returns {Promise<string | undefined>}
 */
async function findChromium() {
  if (process.env.TARNWELL_CHROMIUM) return process.env.TARNWELL_CHROMIUM
  const folders = (process.env.PATH ?? '').split(delimiter)
  for (const file of folders.flatMap(folder => NAMES.map(name => join(folder, name)))) {
    const found = await access(file).then(
      () => true,
      () => false,
    )
    if (found) return file
  }
}

export async function installChromium() {
  if (!process.env.TARNWELL_CHROMIUM && process.getuid?.() === 0 && (await run('apt-get', ['--version'])).ok) {
    if ((await run('dpkg', ['--status', ...DEBIAN_PACKAGES])).ok) return
    await run('apt-get', ['update'])
    const install = ['install', '--yes', '--no-install-recommends', ...DEBIAN_PACKAGES]
    if ((await run('apt-get', install, { DEBIAN_FRONTEND: 'noninteractive' })).ok) return
  }
  if (await findChromium()) return
  const { ok, output } = await run('npx', ['playwright-core', 'install', '--no-shell', 'chromium'])
  if (ok) return
  throw new PlainError(
    `${output}\nThe journeys need Chromium, and it could not be installed. ` +
      'Install Chromium or Chrome, or name its program in the setting TARNWELL_CHROMIUM.',
  )
}
