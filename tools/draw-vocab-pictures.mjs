/**
 * Draws the level test's word pictures anew, from plain shapes and from Fluent Emoji (MIT licence):
 *
 *     npm install --no-save @iconify-json/fluent-emoji-flat && node tools/draw-vocab-pictures.mjs
 */
import { mkdirSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import sharp from 'sharp'

// Not named "require", or the type check would look for a package that is seldom installed.
const load = createRequire(import.meta.url)
const { icons } = load('@iconify-json/fluent-emoji-flat/icons.json')
const FOLDER = fileURLToPath(new URL('../server/demo/media/vocab', import.meta.url))

const INK = '#433b6b'
const WOOD = '#d9a066'
const DARK_WOOD = '#a56953'
const GREEN = '#86d72f'
const DARK_GREEN = '#44911b'
const SKY = '#cdeeff'
const BLUE = '#3f8cff'
const RED = '#f8312f'
const YELLOW = '#fcd53f'
const GREY = '#b4acbc'

// Everything is placed on a square of 100.
const emoji = (name = '', x = 4, y = 4, size = 92) =>
  `<g transform="translate(${x} ${y}) scale(${size / 32})">${icons[name].body}</g>`
const box = (x = 0, y = 0, width = 0, height = 0, fill = '', radius = 2) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${fill}"/>`
const dot = (x = 0, y = 0, radius = 0, fill = '') => `<circle cx="${x}" cy="${y}" r="${radius}" fill="${fill}"/>`
const shape = (path = '', fill = '') =>
  `<path d="${path}" fill="${fill}" stroke="${fill}" stroke-width="2" stroke-linejoin="round"/>`
const line = (path = '', color = INK, width = 3) =>
  `<path d="${path}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`
const label = (text = '', x = 0, y = 0, size = 0, fill = INK) =>
  `<text x="${x}" y="${y}" font-size="${size}" fill="${fill}" font-family="Noto Sans, sans-serif" font-weight="700" text-anchor="middle">${text}</text>`
const times = (count = 0, draw = (/** @type {number} */ index) => `${index}`) =>
  Array.from({ length: count }, (_, index) => draw(index)).join('')

const outdoors = (sky = SKY, ground = '#b5e77d') =>
  box(2, 2, 96, 96, sky, 12) + `<path d="M2 68h96v18a12 12 0 0 1-12 12H14A12 12 0 0 1 2 86z" fill="${ground}"/>`
const table = (top = 0) =>
  box(14, top, 7, 94 - top, DARK_WOOD) + box(79, top, 7, 94 - top, DARK_WOOD) + box(6, top, 88, 9, WOOD, 3)
const ball = (x = 0, y = 0, size = 36) => emoji('basketball', x, y, size)
const star = (x = 0, y = 0, size = 0) => emoji('star', x, y, size)
const spike = (index = 0) =>
  `<path transform="translate(50 56) scale(.9 1) rotate(${index * 18})" d="M-7-33 0-43 7-33z" fill="#7a9a2b"/>`

const DRAWINGS = {
  'fruits/durian': [
    line('M50 20V6l6-2', DARK_WOOD, 5),
    times(20, spike),
    `<ellipse cx="50" cy="56" rx="32" ry="35" fill="#9dbb3c"/>`,
    times(5, row => shape(`M${25 + Math.abs(row - 2) * 3} ${38 + row * 11}l3-6 3 6z`, '#6c8a22')),
    shape('M57 27c28 12 28 48 0 60-24-12-24-48 0-60z', '#fff6d6'),
    box(47, 37, 21, 20, YELLOW, 10),
    box(47, 58, 21, 20, '#f9c23c', 10),
  ],
  'fruits/starfruit': [
    shape('M6 52C8 20 36 4 70 10 66 44 40 60 6 52z', '#e3d33a'),
    line('M6 52C22 28 44 14 70 10M6 52c26-4 50-20 64-42', '#9dbb3c'),
    shape('m66 38 9 19 21 3-15 14 4 21-19-10-19 10 4-21-15-14 21-3z', '#9dbb3c'),
    shape('m66 46 6 15 16 2-11 10 3 15-14-7-14 7 3-15-11-10 16-2z', '#fff09a'),
    dot(66, 65, 2, DARK_WOOD),
    dot(61, 73, 2, DARK_WOOD),
    dot(71, 73, 2, DARK_WOOD),
  ],
  'fruits/passion-fruit': [
    line('M36 14V5', DARK_GREEN, 4),
    dot(36, 40, 29, '#6b2d6b'),
    dot(62, 64, 32, '#8d3b82'),
    dot(62, 64, 27, '#fff3e0'),
    dot(62, 64, 22, '#ffb02e'),
    times(14, seed =>
      dot(
        62 + Math.cos(seed * 2.4) * Math.sqrt(seed) * 4.8,
        64 + Math.sin(seed * 2.4) * Math.sqrt(seed) * 4.8,
        2.2,
        INK,
      ),
    ),
  ],
  'pre-a1/day': [outdoors(), emoji('sun', 44, 4, 50), emoji('cloud', 6, 10, 30), emoji('house', 12, 48, 42)],
  'pre-a1/friend': [emoji('boy-light', 0, 36, 54), emoji('girl-medium', 46, 36, 54), emoji('red-heart', 35, 6, 30)],
  'pre-a1/farmer': [emoji('man-farmer-light', 2, 6, 84), emoji('sheaf-of-rice', 60, 52, 42)],
  'pre-a1/teacher': [emoji('woman-teacher-light')],
  'pre-a1/desk': [
    table(46),
    box(54, 55, 32, 30, DARK_WOOD),
    box(57, 58, 26, 11, WOOD),
    box(57, 71, 26, 11, WOOD),
    dot(70, 63.5, 2, INK),
    dot(70, 76.5, 2, INK),
    emoji('books', 14, 22, 26),
  ],
  'pre-a1/up': [line('M50 92V50M34 66l16-18 16 18', DARK_GREEN, 9), ball(31, 2, 38)],
  'pre-a1/down': [line('M50 8v42M34 34l16 18 16-18', BLUE, 9), ball(31, 58, 38), line('M18 95h64', GREY)],
  'pre-a1/under': [table(28), ball(30, 56, 40)],
  'pre-a1/walk': [emoji('person-walking-light')],
  'pre-a1/run': [emoji('person-running-light'), line('M80 26h16M86 36h12', GREY)],
  'pre-a1/block': [
    box(8, 52, 40, 40, RED, 6),
    box(52, 52, 40, 40, BLUE, 6),
    box(30, 9, 40, 40, '#ffb02e', 6),
    label('A', 50, 39, 28, '#fff'),
    label('B', 28, 82, 28, '#fff'),
    label('C', 72, 82, 28, '#fff'),
  ],
  'pre-a1/room': [
    outdoors('#ffe9c9', WOOD),
    emoji('window', 12, 12, 32),
    emoji('framed-picture', 62, 14, 22),
    emoji('couch-and-lamp', 30, 30, 60),
    emoji('potted-plant', 6, 56, 28),
  ],
  'pre-a1/park': [
    outdoors(),
    emoji('deciduous-tree', 2, 18, 54),
    emoji('playground-slide', 48, 38, 46),
    box(14, 74, 30, 4, DARK_WOOD),
    box(14, 80, 30, 4, DARK_WOOD),
    line('M18 76v15M40 76v15', DARK_WOOD),
  ],
  'pre-a1/zoo': [
    outdoors(),
    emoji('giraffe', 42, 16, 56),
    emoji('elephant', 6, 34, 46),
    times(7, post => box(9 + post * 13, 72, 4, 20, DARK_WOOD)),
    box(6, 78, 88, 4, WOOD),
  ],
  'pre-a1/garden': [
    outdoors(),
    times(7, post => shape(`M${9 + post * 12.5} 68V36l3.5-5 3.5 5v32z`, '#fff')),
    emoji('tulip', 4, 54, 36),
    emoji('sunflower', 29, 44, 44),
    emoji('rose', 62, 54, 36),
    emoji('butterfly', 66, 6, 22),
  ],
  'pre-a1/tablet': [
    box(4, 16, 92, 68, INK, 8),
    box(11, 22, 76, 56, SKY, 3),
    dot(91.5, 50, 2.2, '#fff'),
    times(6, app =>
      box(19 + (app % 3) * 22, 30 + Math.floor(app / 3) * 23, 16, 16, [RED, YELLOW, GREEN, BLUE][app % 4], 4),
    ),
  ],
  'pre-a1/eat': [emoji('face-savoring-food', 18, 0, 64), emoji('spaghetti', 26, 52, 48), emoji('spoon', 68, 58, 32)],
  'pre-a1/drink': [
    emoji('kissing-face-with-closed-eyes', 2, 2, 66),
    line('M38 50h26l8 20', RED, 4),
    shape('M56 58h36l-5 37H61z', SKY),
    shape('M60 70h28l-3 22H63z', '#ff9f2d'),
  ],
  'common/grass': [
    times(9, blade =>
      shape(
        `M${8 + blade * 9} 88q${blade % 2 ? -2 : 0}-30 ${(blade - 3) * 1.5}-${44 + ((blade * 7) % 5) * 6}q4 30 ${14 - blade * 1.5} ${44 + ((blade * 7) % 5) * 6}z`,
        blade % 2 ? DARK_GREEN : GREEN,
      ),
    ),
    box(4, 86, 92, 8, DARK_WOOD, 4),
  ],
  'common/night': [
    outdoors('#2b2a63', '#27504a'),
    emoji('crescent-moon', 52, 8, 38),
    star(12, 10, 13),
    star(32, 24, 10),
    star(80, 50, 10),
    emoji('house', 12, 48, 42),
  ],
  'common/cup': [
    line('M70 38h8c16 0 16 28-2 28H66', BLUE, 7),
    `<path d="M16 26h58v32c0 32-58 32-58 0z" fill="${BLUE}"/>`,
    `<ellipse cx="45" cy="26" rx="29" ry="7" fill="${SKY}"/>`,
    dot(32, 50, 4, '#fff'),
    dot(46, 62, 4, '#fff'),
    dot(58, 48, 4, '#fff'),
    box(10, 82, 70, 7, GREY, 4),
  ],
  '5-6/basket': [emoji('basket')],
  '5-6/battery': [emoji('battery')],
  '5-6/beside': [emoji('package', 0, 24, 62), ball(61, 46, 38), line('M4 87h92', GREY)],
  '5-6/biscuit': [emoji('cookie')],
  '5-6/cashier': [
    emoji('woman-office-worker-light', 2, 8, 62),
    box(62, 48, 32, 22, INK),
    box(68, 32, 22, 13, INK),
    box(71, 35, 16, 7, GREEN),
    box(77, 44, 4, 5, INK),
    times(6, key => dot(70 + (key % 3) * 8, 55 + Math.floor(key / 3) * 8, 2.2, '#fff')),
    box(2, 68, 96, 26, WOOD, 4),
    emoji('dollar-banknote', 14, 64, 32),
  ],
  '5-6/classmate': [
    emoji('boy-medium', 4, 14, 48),
    emoji('girl-light', 48, 14, 48),
    table(66),
    emoji('open-book', 13, 48, 28),
    emoji('open-book', 59, 48, 28),
  ],
  '5-6/climb': [emoji('person-climbing-light')],
  '5-6/cook': [emoji('cook-light', 2, 2, 74), emoji('cooking', 50, 50, 48)],
  '5-6/draw': [
    box(8, 10, 72, 82, GREY, 4),
    box(10, 12, 68, 78, '#fff', 3),
    dot(28, 30, 8, YELLOW),
    line('M22 80V60l16-14 16 14v20H32', RED),
    emoji('crayon', 52, 30, 46),
  ],
  '5-6/dumpling': [emoji('dumpling')],
  '5-6/fireman': [emoji('man-firefighter-light')],
  '5-6/headteacher': [emoji('school', 36, 0, 62), emoji('man-office-worker-light', 0, 28, 70)],
  '5-6/kilo': [
    line('M50 30c-18 0-18-22 0-22s18 22 0 22', INK, 6),
    shape('M26 30h48l16 60H10z', INK),
    label('1 kg', 50, 72, 25, '#fff'),
  ],
  '5-6/laptop': [emoji('laptop')],
  '5-6/market': [
    box(11, 30, 4, 44, DARK_WOOD),
    box(85, 30, 4, 44, DARK_WOOD),
    times(7, stripe => box(4.5 + stripe * 13, 8, 13, 28, stripe % 2 ? '#ffe9c9' : RED, 5)),
    emoji('watermelon', 15, 48, 26),
    emoji('red-apple', 39, 50, 23),
    emoji('banana', 61, 48, 25),
    box(6, 70, 88, 24, WOOD, 3),
    line('M10 82h80', DARK_WOOD, 2),
  ],
  '5-6/metre': [
    box(3, 58, 94, 24, YELLOW, 3),
    times(11, tick => line(`M${8 + tick * 8.4} 59v${tick % 5 ? 7 : 13}`, INK, 1.5)),
    line('M8 48h84M14 42l-6 6 6 6M86 42l6 6-6 6', RED),
    label('1 m', 50, 38, 26),
  ],
  '5-6/motorcycle': [emoji('motorcycle')],
  '5-6/museum': [emoji('classical-building', 2, 0, 82), emoji('sauropod', 48, 48, 50)],
  '5-6/office': [
    outdoors('#e6e2fb', GREY),
    emoji('chart-increasing', 64, 10, 26),
    emoji('woman-office-worker-light', 10, 20, 46),
    emoji('desktop-computer', 50, 34, 32),
    table(64),
  ],
  '5-6/onion': [emoji('onion')],
  '5-6/postman': [emoji('postbox', 54, 36, 54), emoji('man-pilot-light', -2, 6, 70), emoji('envelope', 20, 58, 42)],
  '5-6/radio': [emoji('radio')],
  '5-6/scared': [emoji('face-screaming-in-fear')],
  '5-6/scissors': [emoji('scissors')],
  '5-6/sing': [
    emoji('face-with-open-mouth', 2, 24, 66),
    emoji('musical-notes', 58, 2, 40),
    emoji('microphone', 56, 56, 40),
  ],
  '5-6/singer': [emoji('woman-singer-light')],
  '5-6/skate': [emoji('ice-skate', 8, 2, 84), line('M8 90h56M74 90h18', '#83cbff', 4)],
  '5-6/station': [emoji('station')],
  '5-6/stop': [emoji('stop-sign', 2, 2, 96), emoji('raised-hand-light', 24, 24, 52)],
  '5-6/sunny': [emoji('sun-with-face')],
  '5-6/thank': [
    emoji('smiling-face-with-smiling-eyes', 2, 2, 60),
    emoji('folded-hands', 6, 52, 48),
    emoji('wrapped-gift', 54, 50, 44),
    emoji('red-heart', 66, 14, 26),
  ],
  '5-6/tooth': [box(2, 2, 96, 96, SKY, 12), emoji('tooth', 10, 10, 80)],
  '5-6/trunk': [
    dot(28, 20, 16, GREEN),
    dot(50, 18, 16, GREEN),
    dot(72, 20, 16, GREEN),
    shape('M30 26l10 8 4-10h8l4 10 10-8-6 22v30l12 16H24l12-16V48z', DARK_WOOD),
    line('M44 48v16M53 58v22', '#7d4533', 2),
    line('M94 62H70M79 53l-9 9 9 9', RED, 5),
  ],
  '5-6/vet': [emoji('woman-health-worker-light', 0, 4, 74), emoji('dog', 46, 44, 54)],
  '5-6/way': [
    outdoors(),
    shape('M18 96c22-10 26-18 20-27h10c16 9 14 18 6 27z', '#f3d9a4'),
    box(66, 16, 5, 66, DARK_WOOD),
    shape('M52 18h32l9 8-9 8H52z', RED),
    shape('M84 40H52l-9 8 9 8h32z', BLUE),
    emoji('red-question-mark', 8, 14, 32),
  ],
  '5-6/week': [
    box(2, 22, 96, 58, GREY, 7),
    box(4, 24, 92, 54, '#fff', 5),
    box(2, 22, 96, 18, RED, 6),
    line('M24 16v12M76 16v12', INK, 4),
    times(
      7,
      day =>
        box(6.5 + day * 12.6, 47, 11.4, 24, day > 4 ? YELLOW : SKY) + label(`${day + 1}`, 12.2 + day * 12.6, 64, 13),
    ),
  ],
}

for (const [name, parts] of Object.entries(DRAWINGS)) {
  const file = join(FOLDER, `${name}.png`)
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="360" height="360" viewBox="0 0 100 100">${parts.join('')}</svg>`
  mkdirSync(dirname(file), { recursive: true })
  await sharp(Buffer.from(svg)).png({ palette: true }).toFile(file)
}
