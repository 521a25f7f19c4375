/** What the app may know of the device, and of the window it stands in. */
import { readUserAgent, type DeviceNames } from './user-agent'

/** The running build. Updates compare the code; `version` of package.json says the same to npm. */
const APP_VERSION = { appVersion: '1.0.3', appVersionCode: 122 }

interface SystemInfo extends DeviceNames, WindowInfo {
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

/** Scheme, host and port that the app itself came from. */
export function appOrigin(): string {
  return location.origin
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
let measured: WindowInfo | null = null

/** Costs nothing to call: what takes the browser a while is read when it is asked for, and kept. */
export function getCachedSystemInfo(): SystemInfo {
  return {
    ...(device ??= readDevice()),
    ...APP_VERSION,
    deviceId: '',
    language: navigator.language,
    get timeZone() {
      return Intl.DateTimeFormat().resolvedOptions().timeZone
    },
    get windowWidth() {
      return windowInfo().windowWidth
    },
    get windowHeight() {
      return windowInfo().windowHeight
    },
    get statusBarHeight() {
      return windowInfo().statusBarHeight
    },
    get safeAreaInsets() {
      return windowInfo().safeAreaInsets
    },
  }
}

function windowInfo(): WindowInfo {
  if (measured) return measured
  addEventListener('resize', () => (measured = null), { once: true })
  return (measured = measureWindow())
}

function readDevice(): DeviceNames {
  const names = readUserAgent(navigator.userAgent, navigator.maxTouchPoints > 1)
  if (!names.model) void askForModel().then(model => (device = { ...names, model }))
  return names
}

/** Some browsers leave the model out of their description and tell it only when asked. */
async function askForModel(): Promise<string> {
  const { userAgentData } = navigator as { userAgentData?: UserAgentData }
  try {
    return (await userAgentData?.getHighEntropyValues(['model']))?.model ?? ''
  } catch {
    return ''
  }
}

interface UserAgentData {
  getHighEntropyValues(names: string[]): Promise<{ model?: string }>
}

/** Only styles know the insets and the width of the column, so an unseen element takes them on. */
function measureWindow(): WindowInfo {
  const probe = document.createElement('div')
  const sides = ['top', 'right', 'bottom', 'left'].map(side => `env(safe-area-inset-${side}, 0px)`)
  probe.style.cssText = `position: fixed; visibility: hidden; box-sizing: border-box;
    width: var(--app-width, 100vw); padding: ${sides.join(' ')}`
  document.body.append(probe)
  const style = getComputedStyle(probe)
  const windowWidth = parseFloat(style.width)
  const safeAreaInsets = {
    top: parseFloat(style.paddingTop),
    right: parseFloat(style.paddingRight),
    bottom: parseFloat(style.paddingBottom),
    left: parseFloat(style.paddingLeft),
  }
  probe.remove()
  return { windowWidth, windowHeight: innerHeight, statusBarHeight: safeAreaInsets.top, safeAreaInsets }
}
