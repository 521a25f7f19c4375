export interface SystemInfo {
  /** The phone's language tag, "zh-CN". */
  language: string
}

export function getCachedSystemInfo(): SystemInfo {
  return { language: navigator.language }
}
