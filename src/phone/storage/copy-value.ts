/**
 * A value of its own: records and lists are copied through whatever wraps them (such as Vue's proxies), members without
 * a value and functions are left out, and anything else that can be cloned (dates, typed arrays, maps) is cloned.
 * Throws on a value that contains itself.
 */
export function copyValue<T>(value: T): T {
  return copy(value) as T
}

function copy(value: unknown): unknown {
  if (typeof value === 'function' || typeof value === 'symbol') return undefined
  if (typeof value !== 'object' || value === null) return value
  if (Array.isArray(value)) return value.map(copy)
  if (Object.prototype.toString.call(value) !== '[object Object]') return structuredClone(value)
  const record: Record<string, unknown> = {}
  for (const name of Object.keys(value)) {
    const member = copy((value as Record<string, unknown>)[name])
    if (member !== undefined) record[name] = member
  }
  return record
}
