import { randomInt } from 'node:crypto'
import sharp from 'sharp'

const WIDTH = 702
const HEIGHT = 300
const BOAT = 150
/** Of the picture, for phones with a fine screen. */
const SCALE = 1.5

/**
 * A bay with a dotted berth for the boat that the page moves. The berth is only to be seen: `place`, from 0 to 100, is
 * how far along the boat's way it lies. No two bays are alike, so comparing them doesn't tell either.
 */
export async function drawBay(place: number): Promise<string> {
  const some = (least: number, most: number) => randomInt(least, most + 1)
  const hills = Array.from({ length: 4 }, () => `q${some(70, 110)}-${some(30, 90)} ${some(170, 210)} 0`).join('')
  const waves = (top: number, colour: string) =>
    `<path d="M-${some(0, 90)} ${top}${'q44-14 88 0t88 0'.repeat(6)}V300H-90z" fill="${colour}"/>`
  const clouds = Array.from(
    { length: 3 },
    () => `<ellipse cx="${some(20, 680)}" cy="${some(20, 90)}" rx="${some(30, 70)}" ry="${some(8, 16)}"/>`,
  ).join('')
  const left = ((WIDTH - BOAT) * place) / 100
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH * SCALE}" height="${HEIGHT * SCALE}" viewBox="0 0 ${WIDTH} ${HEIGHT}">
    <path d="M0 0h702v300H0z" fill="hsl(${some(198, 220)} 75% 92%)"/>
    <circle cx="${some(60, 640)}" cy="${some(50, 90)}" r="${some(26, 40)}" fill="#ffd9a8"/>
    <g fill="#fff" opacity=".7">${clouds}</g>
    <path d="M-20 200${hills}V300H-20z" fill="hsl(${some(140, 170)} 42% 82%)"/>
    ${waves(some(188, 200), '#8fc1ea')}${waves(some(224, 240), '#7bb1e0')}
    <path transform="translate(${left} ${HEIGHT - BOAT - 24}) scale(${BOAT / 100})"
      d="M12 66h76l-12 22H26zM48 12v46H18zM54 24l26 34H54z" fill="#fff" fill-opacity=".45"
      stroke="#5d4fdd" stroke-width="3" stroke-dasharray="7 6" stroke-linejoin="round"/>
  </svg>`
  const picture = await sharp(Buffer.from(svg)).webp({ quality: 80 }).toBuffer()
  return `data:image/webp;base64,${picture.toString('base64')}`
}
