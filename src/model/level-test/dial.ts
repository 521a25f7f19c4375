/** The clock dial on which the bands stand. Angles are degrees, clockwise from 12 o'clock. */
type Slots = readonly { readonly hour: number }[]

export function cefrHourToAngle(hour?: number): number {
  return !hour || hour === 12 ? 0 : 30 * hour
}

export function normalizeDialAngle(angle: number): number {
  return Number.isFinite(angle) ? ((angle % 360) + 360) % 360 : 0
}

export function cefrAngleDistance(angle: number, hour: number): number {
  const distance = Math.abs(normalizeDialAngle(angle) - cefrHourToAngle(hour))
  return distance > 180 ? 360 - distance : distance
}

/** The angle at which a point lies, seen from the middle of the dial's face. */
export function dialAngleAt(
  x: number,
  y: number,
  face: { left: number; top: number; width: number; height: number },
): number {
  const radians = Math.atan2(y - (face.top + face.height / 2), x - (face.left + face.width / 2))
  return normalizeDialAngle((radians * 180) / Math.PI + 90)
}

/** A tie goes to the slot that comes first. */
export function nearestHourAmong(slots: Slots, angle: number): number {
  const distances = slots.map(slot => cefrAngleDistance(angle, slot.hour))
  return slots[distances.indexOf(Math.min(...distances))]?.hour ?? 12
}

export function isBetweenHoursOf(slots: Slots, angle: number): boolean {
  const hour = nearestHourAmong(slots, angle)
  const next = slots[(slots.findIndex(slot => slot.hour === hour) + 1) % slots.length]?.hour
  if (cefrAngleDistance(angle, hour) <= 6) return false
  if ((hour === 12 && next === 1) || (hour === 1 && next === 12)) return normalizeDialAngle(angle) <= 104
  return hour === 12 && next === 12 ? cefrAngleDistance(angle, 12) <= 14 : true
}
