/** Pictures for shared cards, drawn on a hidden canvas of the page when the page itself can't be photographed. */
import { t } from '@/locale/lookup'
import { canvasToFile } from '@/phone/capture/canvas'

const [WIDTH, HEIGHT] = [500, 400]
const PIXEL_RATIO = 2
const INK = '#1a2d3a'
const VIOLET = '#6c63ff'
const TEAL = '#2a9d8f'
const TEAL_LINE = 'rgba(42, 157, 143, 0.28)'

type Area = readonly [x: number, y: number, width: number, height: number]

interface TextStyle {
  font: string
  color: string
  maxWidth: number
  align?: CanvasTextAlign
  baseline?: CanvasTextBaseline
}

/** Long words get smaller letters: with an end cut off, a rule would lose its number of days. */
function setFont(context: CanvasRenderingContext2D, font: string, text: string, maxWidth: number): void {
  context.font = `${font} sans-serif`
  const share = maxWidth / context.measureText(text).width
  if (share < 1) context.font = context.font.replace(/[\d.]+(?=px)/, size => String(Number(size) * share))
}

/** Clears the canvas, and gives the means to draw on it in the card's own units. */
function startCard(canvas: HTMLCanvasElement) {
  Object.assign(canvas, { width: WIDTH * PIXEL_RATIO, height: HEIGHT * PIXEL_RATIO })
  const context = canvas.getContext('2d')!
  context.scale(PIXEL_RATIO, PIXEL_RATIO)
  return {
    gradient([x, y, width, height]: Area, stops: Readonly<Record<number, string>>): CanvasGradient {
      const gradient = context.createLinearGradient(x, y, x + width, y + height)
      for (const [offset, color] of Object.entries(stops)) gradient.addColorStop(Number(offset), color)
      return gradient
    },
    box(area: Area, fill: string | CanvasGradient, radius = 0, outline?: readonly [color: string, width: number]) {
      context.beginPath()
      context.roundRect(...area, radius)
      context.fillStyle = fill
      context.fill()
      if (!outline) return
      Object.assign(context, { strokeStyle: outline[0], lineWidth: outline[1] })
      context.stroke()
    },
    text(text: string, x: number, y: number, style: TextStyle) {
      const { font, color, maxWidth, align = 'left', baseline = 'alphabetic' } = style
      Object.assign(context, { fillStyle: color, textAlign: align, textBaseline: baseline })
      setFont(context, font, text, maxWidth)
      context.fillText(text, x, y)
    },
  }
}

interface FormCard {
  title: string
  subtitle: string
  /** The first six are drawn. */
  fields: readonly { label: string; hint: string }[]
}

/** Gives the path of the picture. */
export function drawMdacFormShareCard(
  canvas: HTMLCanvasElement,
  { title, subtitle, fields }: FormCard,
): Promise<string> {
  const { gradient, box, text } = startCard(canvas)
  box([0, 0, WIDTH, HEIGHT], gradient([0, 0, WIDTH, HEIGHT], { 0: '#f7f5ff', 0.5: '#fff', 1: '#eef2ff' }))
  box([0, 0, WIDTH, 10], gradient([0, 0, WIDTH, 0], { 0: VIOLET, 0.5: '#8b83f8', 1: '#c4b5fd' }))
  text(title, 24, 48, { font: 'bold 34px', color: INK, maxWidth: 452 })
  text(subtitle, 24, 76, { font: '20px', color: '#5c6b7a', maxWidth: 452 })
  fields.slice(0, 6).forEach(({ label, hint }, index) => {
    const [x, y] = [24 + (index % 2) * 232, 96 + 62 * Math.floor(index / 2)]
    box([x, y, 220, 52], '#fff', 10, ['rgba(108, 99, 255, 0.28)', 1.5])
    text(label, x + 10, y + 8, { font: 'bold 14px', color: VIOLET, maxWidth: 204, baseline: 'top' })
    text(hint, x + 10, y + 28, { font: '16px', color: '#b0b8c2', maxWidth: 204, baseline: 'top' })
  })
  const footer = t('arrivalForm.cardOpensTheForm')
  text(footer, 250, 382, { font: '16px', color: '#99a3ad', maxWidth: 452, align: 'center' })
  return canvasToFile(canvas, { quality: 0.92 })
}

interface ProfilesCard {
  title: string
  /** Two of them. */
  rules: readonly { tag: string; line: string }[]
  /** Three of them. */
  actions: readonly string[]
}

const ACTION_COLORS = [
  { fill: '#e8f7f3', outline: TEAL, color: '#1f7a6e' },
  { fill: '#eaf0ff', outline: '#4f6ef7', color: '#3d56c9' },
  { fill: '#ffefe6', outline: '#e87848', color: '#c45a28' },
]

export function drawMdacProfilesShareCard(canvas: HTMLCanvasElement, card: ProfilesCard): Promise<string> {
  const { gradient, box, text } = startCard(canvas)
  const centred = { align: 'center', baseline: 'middle' } as const
  box([0, 0, WIDTH, HEIGHT], '#f7f8fa')
  box([16, 16, 468, 210], gradient([0, 22, 0, 202], { 0: '#f7fffc', 0.55: '#fff', 1: '#f7f5ff' }), 16, [TEAL_LINE, 2])
  box([16, 16, 468, 6], gradient([16, 0, 468, 0], { 0: TEAL, 0.5: VIOLET, 1: '#c4b5fd' }))
  box([36, 89, 64, 64], gradient([36, 89, 64, 64], { 0: TEAL, 1: VIOLET }), 16)
  text('MDAC', 68, 121, { font: 'bold 18px', color: '#fff', maxWidth: 64, ...centred })
  card.rules.forEach(({ tag, line }, index) => {
    const top = 40 + index * 88
    box([120, top, 88, 28], 'rgba(42, 157, 143, 0.12)', 8, [TEAL_LINE, 1])
    text(tag, 164, top + 14, { font: 'bold 14px', color: TEAL, maxWidth: 80, ...centred })
    text(line, 120, top + 50, { font: 'bold 22px', color: INK, maxWidth: 352, baseline: 'middle' })
  })
  text(card.title, 24, 266, { font: 'bold 28px', color: '#0f1c24', maxWidth: 444 })
  ACTION_COLORS.forEach(({ fill, outline, color }, index) => {
    const x = 28 + index * 152
    box([x, 322, 140, 56], fill, 14, [outline, 2])
    text(card.actions[index] || '—', x + 70, 350, { font: 'bold 17px', color, maxWidth: 128, ...centred })
  })
  return canvasToFile(canvas, { quality: 0.95 })
}
