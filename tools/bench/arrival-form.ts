/** Types a name into the arrival card of a family of six. */
import { addDaysYmd, calendarDateKey } from '../../src/base/dates'
import { repeat, report, timeKeystroke, type Bench } from '../bench-kit'

const KEYS = 'ang xiaoming junior'

/**
 * The route is in place before the app opens, so the card finds its six travelers there. Each key
 * is timed on its own, and the field keeps what earlier rounds typed.
 */
export default async function ({ phone, open, signInAs }: Bench) {
  const travelers = Array.from({ length: 6 }, (_, index) => ({
    profileKey: `cloud_${index}`,
    source: 'self',
    updatedAt: 1,
    form: {
      name: `W${'ABCDEF'[index]}`,
      passportNo: `E0000009${index}`,
      dob: '2016-04-12',
      arrivalDate: addDaysYmd(calendarDateKey(), 1),
    },
  }))
  // A GET gets the six travelers. Every other method gets an empty object without reaching the
  // server, so typing changes nothing there.
  await phone.route('**/user/mdac/travelers', route =>
    route.fulfill({ json: route.request().method() === 'GET' ? { travelers } : {} }),
  )
  await signInAs('parent')
  const page = await open('/#/subPkg/mdac/mdac', 3000)
  await page.getByRole('checkbox').click()
  await page.getByRole('button', { name: '同意并继续' }).click()
  // The names run from WA to WF, so this is the sixth traveler, index 5.
  await page.getByRole('button', { name: 'WF' }).click()
  const name = page.locator('#f-name input')
  await name.click()

  // One round for each of the 19 characters, so the name grows from round to round.
  const times = await repeat(KEYS.length, index => timeKeystroke(name, KEYS[index]!))
  report('From a key to the arrival card, six travelers', times, { target: 50 })
  report('The slowest key', Math.max(...times))
}
