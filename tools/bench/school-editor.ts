/** Opens the fullest demo school in the editor, and types into its name. */
import { repeat, report, timeKeystroke, type Bench } from '../bench-kit'

const EDITOR = '/subPkgAdmin/institution-edit/institution-edit?id=101&admin=1'
const NAME_BOX = 'main:not([inert]) input[placeholder="中文名称"]'
const KEYS = ' Language Centre'

export default async function ({ open, signInAs }: Bench) {
  await signInAs('admin')
  const page = await open('/', 3000)

  // The clock runs in the browser, from the change of the hash to the first check after a frame
  // that finds the name box, so messages between Node.js and the browser are not in the figure.
  const standsAfter = await page.evaluate(
    async ([link, box]) => {
      const start = performance.now()
      location.hash = link!
      do await new Promise(drawn => requestAnimationFrame(() => setTimeout(drawn)))
      while (!document.querySelector(box!))
      return performance.now() - start
    },
    [EDITOR, NAME_BOX],
  )
  report('From a link to the form of the fullest school', standsAfter, { target: 1000 })

  const name = page.locator(NAME_BOX)
  await name.click()
  const times = await repeat(KEYS.length, index => timeKeystroke(name, KEYS[index]!))
  // One keystroke is timed for each of the 16 characters, spaces included, while the name grows.
  report('From a key to the form', times, { target: 50 })
  report('The slowest key', Math.max(...times))
}
