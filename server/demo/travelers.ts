import { addDaysYmd, calendarDateKey } from '@/base/dates'
import { emptyMdacForm, type MdacForm } from '@/model/arrival-card/form'
import { AssistRequests, type AssistRequest, type Traveler } from '../arrival-card/records'
import { addTraveler, timedForm } from '../arrival-card/travelers'
import { DAY_MS, HOUR_MS } from '../core/limits'
import type { DemoContent } from '../core/services'
import { demoAccounts, unsettledAccounts } from './accounts'

const inDays = (days: number) => addDaysYmd(calendarDateKey(), days)

type Person = readonly [nameZh: string, name: string, sex: string, dob: string, passportNo: string]

function cardOf([nameZh, name, sex, dob, passportNo]: Person, mobile: string, arrivesInDays: number): MdacForm {
  const email = `${name.toLowerCase().replace(' ', '.')}@example.com`
  return {
    ...emptyMdacForm(),
    ...{ name, nameZh, nameEn: name, sex, dob, passportNo, passportExpiry: inDays(1500) },
    ...{ email, confirmEmail: email, mobile },
    ...{ arrivalDate: inDays(arrivesInDays), departureDate: inDays(arrivesInDays + 27), flightNo: 'MH389' },
    ...{ address1: '9 JALAN PINANG KUALA LUMPUR', postcode: '50450', city: 'KUALA LUMPUR' },
  }
}

const fill: DemoContent = ({ db }) => {
  const { parent, promoter } = demoAccounts
  const { newcomer, withoutPassword } = unsettledAccounts

  function traveler(key: string, source: Traveler['source'], form: MdacForm, ageMs: number): void {
    addTraveler(
      db,
      { uid: parent.id, label: form.name, ...timedForm(form, Date.now() - ageMs), source, expiresAt: null },
      key,
    )
  }
  const mother = cardOf(['林晓雯', 'LIN XIAOWEN', 'FEMALE', '1987-03-09', 'E00000021'], parent.phone, -12)
  const daughter = cardOf(['陈思齐', 'CHEN SIQI', 'FEMALE', '2017-05-18', 'EA0000022'], parent.phone, -12)
  const grandfather = cardOf(['陈建国', 'CHEN JIANGUO', 'MALE', '1958-10-02', 'E00000023'], '13800030023', 2)
  traveler('cloud_mother', 'self', mother, 13 * DAY_MS)
  traveler('cloud_daughter', 'self', daughter, 14 * DAY_MS)
  traveler('cloud_grandfather', 'invite', grandfather, 5 * HOUR_MS)

  function ask(uid: number, form: MdacForm, ageMs: number, outcome: Partial<AssistRequest> = {}): void {
    const createdAt = Date.now() - ageMs
    db.collection(AssistRequests).insert({
      uid,
      label: form.nameZh,
      form,
      status: 'pending',
      mdacPin: '',
      createdAt,
      ...outcome,
    })
  }
  ask(parent.id, mother, 13 * DAY_MS, { status: 'done', mdacPin: 'K7Q2M9' })
  ask(newcomer.id, cardOf(['孙悦', 'SUN YUE', 'FEMALE', '1991-07-21', 'E00000024'], newcomer.phone, 3), HOUR_MS * 6, {
    status: 'cancelled',
  })
  ask(
    withoutPassword.id,
    cardOf(['唐宁', 'TANG NING', 'MALE', '1984-12-14', 'E00000025'], withoutPassword.phone, 1),
    3 * HOUR_MS,
  )
  ask(promoter.id, cardOf(['吴悠', 'WU YOU', 'FEMALE', '1990-02-27', 'EA0000026'], promoter.phone, 2), HOUR_MS)
}

export default fill
