interface FocusFrame {
  /** The tab stands on top of the body, `left` pixels from its edge. */
  tab: { left: number; width: number; height: number }
  body: { width: number; height: number }
  /** The radius of the corners that point outwards. */
  outerRadius: number
  /** The radius of the corners in which the tab meets the body. */
  innerRadius: number
}

/** The outline of a tab and the body below it as one shape, for the `d` of a path; "" while one of them has no size. */
export function buildHubFocusFramePath({ tab, body, outerRadius, innerRadius }: FocusFrame): string {
  if (Math.min(tab.width, tab.height, body.height) <= 0) return ''
  const right = tab.left + tab.width
  const height = tab.height + body.height
  const outer = Math.min(outerRadius, tab.width / 2, tab.height / 2, body.height / 2)
  const inner = Math.min(innerRadius, outer)

  /** Clockwise. A tab at the edge goes straight down into the body. */
  const corners: { x: number; y: number; radius: number }[] = [
    { x: tab.left, y: 0, radius: outer },
    { x: right, y: 0, radius: outer },
  ]
  if (right < body.width - 0.5)
    corners.push({ x: right, y: tab.height, radius: inner }, { x: body.width, y: tab.height, radius: outer })
  corners.push({ x: body.width, y: height, radius: outer }, { x: 0, y: height, radius: outer })
  if (tab.left > 0.5)
    corners.push({ x: 0, y: tab.height, radius: outer }, { x: tab.left, y: tab.height, radius: inner })

  const steps = corners.map(({ x, y, radius }, index) => {
    const towards = (other: { x: number; y: number }) =>
      point(x + radius * Math.sign(Math.round(other.x - x)), y + radius * Math.sign(Math.round(other.y - y)))
    return `${towards(corners.at(index - 1)!)}Q${point(x, y)} ${towards(corners[(index + 1) % corners.length]!)}`
  })
  return `M${steps.join('L')}Z`
}

const point = (x: number, y: number) => `${Number(x.toFixed(2))} ${Number(y.toFixed(2))}`
