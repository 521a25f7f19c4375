type LogLevel = 'warn' | 'error'

/** One console line, tagged with the module it comes from: "[app-deep-link] prepare institution failed". */
export function writeLogLine(level: LogLevel, module: string, text: string, detail?: unknown): void {
  const line = `[${module}] ${text}`
  if (detail === undefined) console[level](line)
  else console[level](line, detail)
}
