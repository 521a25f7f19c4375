/** Rounds half up ("2.345" to 2.35 with 2 digits), free of the binary dust of `Math.round(x * 100) / 100`. */
export function roundHalfUp(value: number, digits = 0): number {
  if (!Number.isFinite(value)) return value
  const shifted = Math.floor(Number(`${value}e${digits}`) + 0.5)
  return Number.isNaN(shifted) ? value : Number(`${shifted}e-${digits}`)
}

export function clamp(value: number, min: number, max: number): number {
  return Math.min(max, Math.max(min, value))
}
