import { openToAnyone } from '../core/access'
import { readInput, wholeNumber } from '../core/input'
import type { Routes } from '../core/services'

const COUNT = 300

/** Pictures for trying long lists and replaced files. */
const routes: Routes = (app, { media }) => {
  const keyOf = (number: number) => `dev/postcards/${number}.svg`

  app.get('/dev/postcards', openToAnyone, async () => {
    const numbers = Array.from({ length: COUNT }, (_, index) => index + 1)
    return {
      pictures: numbers.map(number => {
        const key = keyOf(number)
        if (!media.updatedAt(key)) media.put(key, postcard(number, number * 47))
        return { key, updatedAt: media.updatedAt(key) }
      }),
    }
  })

  app.post('/dev/postcards/:number', openToAnyone, async ({ params }) => {
    const { number } = readInput(params, { number: wholeNumber({ min: 1, max: COUNT }) })
    media.put(keyOf(number), postcard(number, Date.now()))
    return { key: keyOf(number), updatedAt: media.updatedAt(keyOf(number)) }
  })
}

/** Hills under a sun, in the colours of one hue. */
function postcard(number: number, hue: number): Buffer {
  const tone = (lightness: number, turn = 0) => `hsl(${(hue + turn) % 360} 55% ${lightness}%)`
  return Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" width="800" height="600">
  <rect width="800" height="600" fill="${tone(86)}"/>
  <circle cx="${140 + ((number * 97) % 520)}" cy="170" r="70" fill="${tone(94, 60)}"/>
  <path d="M0 400q200-160 400-30t400-60v290H0z" fill="${tone(66)}"/>
  <path d="M0 500q240-110 430-20t370-30v150H0z" fill="${tone(46)}"/>
  <text x="400" y="575" font-family="sans-serif" font-size="90" font-weight="600" text-anchor="middle" fill="#fff">${number}</text>
</svg>`)
}

export default routes
