export type Platform = 'ios' | 'android' | 'harmonyos' | 'windows' | 'macos' | 'linux' | ''

export interface DeviceNames {
  /** A browser is what a person knows this device by, since most of them hide who made it: "Chrome". */
  brand: string
  /** "iPhone", "SM-S901B"; "" on computers and where the browser hides it. */
  model: string
  platform: Platform
}

const BRANDS: readonly [RegExp, string][] = [
  [/MicroMessenger/, 'WeChat'],
  [/Edg(A|iOS)?\//, 'Edge'],
  [/SamsungBrowser/, 'Samsung Internet'],
  [/HuaweiBrowser|ArkWeb/, 'Huawei Browser'],
  [/MiuiBrowser/, 'Mi Browser'],
  [/Firefox|FxiOS/, 'Firefox'],
  [/Chrome|CriOS/, 'Chrome'],
  [/Safari/, 'Safari'],
]

const PLATFORMS: readonly [RegExp, Platform][] = [
  [/iPhone|iPad|iPod/, 'ios'],
  [/HarmonyOS|OpenHarmony/, 'harmonyos'],
  [/Android/, 'android'],
  [/Windows/, 'windows'],
  [/Macintosh/, 'macos'],
  [/Linux|CrOS/, 'linux'],
]

/** What a browser's own description tells about the device. */
export function readUserAgent(userAgent: string, hasTouch: boolean): DeviceNames {
  const brand = BRANDS.find(([mark]) => mark.test(userAgent))?.[1] ?? ''
  const platform = PLATFORMS.find(([mark]) => mark.test(userAgent))?.[1] ?? ''
  // An iPad calls itself a Mac; no Mac has a touch screen.
  if (platform === 'macos' && hasTouch) return { brand, model: 'iPad', platform: 'ios' }
  const model =
    /iPhone|iPad|iPod/.exec(userAgent)?.[0] ?? /Android [\d.]+; (?:HarmonyOS; )?([^;)]+)/.exec(userAgent)?.[1]
  return { brand, model: model?.replace(/ Build\/.*/, '').replace(/^K$/, '') ?? '', platform }
}
