/** What the app may know of the device, and of the window it stands in. */
import { readUserAgent, type DeviceNames } from './user-agent'

/** The running build. Updates compare the code; `version` of package.json says the same to npm. */
const APP_VERSION = { appVersion: '1.0.3', appVersionCode: 122 }

export interface SystemInfo extends DeviceNames, WindowInfo {
  /** The device's own id. Browsers have none to give: "". */
  deviceId: string
  /** The device's language tag, "zh-CN". */
  language: string
  /** "Asia/Kuala_Lumpur" */
  timeZone: string
  /** For people. */
  appVersion: string
  /** For comparing. */
  appVersionCode: number
}

/** All in pixels. */
interface WindowInfo {
  /** The app's own width: on a wide screen it is a column. */
  windowWidth: number
  windowHeight: number
  /** What the phone draws over the app's edges; 0 where the browser keeps the page clear of it. */
  statusBarHeight: number
  safeAreaInsets: { top: number; right: number; bottom: number; left: number }
}

let device: DeviceNames | null = null
let cached: SystemInfo | null = null

/** Costs next to nothing: the window is measured again only after it has changed its size. */
export function getCachedSystemInfo(): SystemInfo {
  if (cached) return cached
  addEventListener('resize', forget, { once: true })
  return (cached = {
    ...(device ??= readDevice()),
    ...measureWindow(),
    ...APP_VERSION,
    deviceId: '',
    language: navigator.language,
    timeZone: Intl.DateTimeFormat().resolvedOptions().timeZone,
  })
}

function forget(): void {
  cached = null
}

interface UserAgentData {
  getHighEntropyValues(names: string[]): Promise<{ model?: string }>
}

function readDevice(): DeviceNames {
  const names = readUserAgent(navigator.userAgent, navigator.maxTouchPoints > 1)
  // Some browsers leave the model out of their description and tell it only when asked.
  const { userAgentData } = navigator as { userAgentData?: UserAgentData }
  if (!names.model) {
    userAgentData?.getHighEntropyValues(['model']).then(
      ({ model }) => {
        device = { ...names, model: model ?? '' }
        forget()
      },
      () => {},
    )
  }
  return names
}

/** Only styles know the insets and the width of the column, so an unseen element takes them on. */
function measureWindow(): WindowInfo {
  const probe = document.createElement('div')
  const inset = (side: string) => `env(safe-area-inset-${side}, 0px)`
  probe.style.cssText = `position: fixed; visibility: hidden; width: var(--app-width, 100vw); box-sizing: border-box;
    padding: ${['top', 'right', 'bottom', 'left'].map(inset).join(' ')}`
  document.body.append(probe)
  const { width, paddingTop, paddingRight, paddingBottom, paddingLeft } = getComputedStyle(probe)
  const [top, right, bottom, left] = [paddingTop, paddingRight, paddingBottom, paddingLeft].map(parseFloat) as Sides
  const windowWidth = parseFloat(width)
  probe.remove()
  return { windowWidth, windowHeight: innerHeight, statusBarHeight: top, safeAreaInsets: { top, right, bottom, left } }
}

type Sides = [top: number, right: number, bottom: number, left: number]
