import { expect, test, vi } from 'vitest'
import { blankMdacForm, emptyMdacForm, type MdacForm } from '@/model/arrival-card/form'
import { readProfileStore } from '@/model/arrival-card/profiles'
import { regFormDefaults, registeredEmailMask } from './account-details'
import { finishMobile, finishName, lacksSuggestedDomain, replaceDomain, typeMobile, typeName } from './input-rules'
import { keepApart } from '@/model/arrival-card/look-alikes'
import { useSteps } from './use-steps'

const formWith = (fields: Partial<MdacForm>): MdacForm => ({ ...emptyMdacForm(), ...fields })

test('a Chinese name becomes its passport spelling, also when it is typed one character at a time', async () => {
  const form = blankMdacForm()
  for (const character of '欧阳娜娜') {
    Object.assign(form, typeName(form, form.name + character))
    Object.assign(form, await finishName(form.name))
  }
  expect(form).toMatchObject({ name: 'OUYANG NANA', nameEn: 'OUYANG NANA', nameZh: '欧阳娜娜' })
  expect(typeName(form, 'ouyang nana').nameZh).toBe('欧阳娜娜')
  expect(typeName(form, 'ouyang nan')).toEqual({ name: 'OUYANG NAN', nameZh: '' })
  expect([await finishName('买买提·艾力'), await finishName('li　 na')]).toMatchObject([
    { name: 'MAIMAITI AILI', nameZh: '买买提·艾力' },
    { name: 'LI NA' },
  ])
})

test('a name that the app cannot spell stays, and keeps its characters once the person has spelled it', async () => {
  const typed = '李\u{2EBF0}'
  const form = { ...blankMdacForm(), ...typeName(blankMdacForm(), typed), ...(await finishName(typed)) }
  expect(form).toMatchObject({ name: typed, nameZh: typed })
  expect(typeName(form, 'li xu')).toMatchObject({ name: 'LI XU', nameZh: typed })
})

test.each([
  ['86::CHINA', '0123456789', '60::MALAYSIA', '123456789'],
  ['86::CHINA', '+6581234567', '65::SINGAPORE', '81234567'],
  ['65::SINGAPORE', '+8613800138000', '86::CHINA', '13800138000'],
  ['86::CHINA', '138001380009', '86::CHINA', '13800138000'],
  ['60::MALAYSIA', '13912345678', '86::CHINA', '13912345678'],
  ['65::SINGAPORE', '13912345678', '86::CHINA', '13912345678'],
  // Too long for Malaysia and too short for China: the check says so, and nothing is cut off.
  ['60::MALAYSIA', '1391234567', '60::MALAYSIA', '1391234567'],
  ['60::MALAYSIA', '1123456789', '60::MALAYSIA', '1123456789'],
  ['61::AUSTRALIA', '0412345678', '61::AUSTRALIA', '412345678'],
  ['82::SOUTH KOREA', '01012345678', '82::SOUTH KOREA', '1012345678'],
  ['62::INDONESIA', '812345678901', '62::INDONESIA', '812345678901'],
])('under %s, the keys %s give %s %s', (start, keys, phoneCode, mobile) => {
  let typed = { phoneCode: start, mobile: '', keepsPlus: false }
  for (const key of keys) typed = typeMobile(formWith(typed), (typed.keepsPlus ? '+' : '') + typed.mobile + key)
  expect(typed).toEqual({ phoneCode, mobile, keepsPlus: false })
  expect(finishMobile(formWith(typed))).toEqual({ phoneCode, mobile })
})

test('a digit too many changes no complete number, wherever it is typed', () => {
  const form = formWith({ phoneCode: '86::CHINA', mobile: '13800010001' })
  for (const typed of ['138900010001', '913800010001', '138000100019'])
    expect(typeMobile(form, typed)).toMatchObject({ phoneCode: form.phoneCode, mobile: form.mobile })
  // A plus that was missing in front is none.
  const foreign = formWith({ phoneCode: '86::CHINA', mobile: '60123456789' })
  expect(typeMobile(foreign, '+60123456789')).toMatchObject({ phoneCode: '60::MALAYSIA', mobile: '123456789' })
})

test('e-mail domains, and what the account lends', () => {
  expect(['', 'a@QQ.com', 'a@gmail.com', '@qq.com', 'a@x.cn'].map(lacksSuggestedDomain)).toEqual([
    false,
    false,
    false,
    true,
    true,
  ])
  expect(replaceDomain('li@x.cn', '@qq.com')).toEqual({ email: 'li@qq.com', confirmEmail: 'li@qq.com' })
  expect(regFormDefaults('+60123456789')).toMatchObject({
    nationality: '',
    lastPort: '',
    phoneCode: '60::MALAYSIA',
    mobile: '123456789',
  })
  expect(['li@x.cn', 'lin@x.cn', '@x'].map(email => registeredEmailMask(email))).toEqual([
    'l***@x.cn',
    'li***@x.cn',
    '@x',
  ])
})

test('only the same person, typed to the end, may merge with a saved traveler', () => {
  const twin = { name: 'LI AN', dob: '2018-01-30', passportNo: 'E00000001' }
  const forms = [twin, { name: 'LI NA' }, { name: 'LI', passportNo: 'E0000000' }]
  const { profiles } = readProfileStore({ profiles: forms.map((form, id) => ({ id, form })) })
  const stored = (fields: Partial<MdacForm>, isTyping: boolean) =>
    keepApart(formWith(fields), { profiles, own: profiles[2], isTyping }).storable

  expect(stored({ ...twin, name: 'LI NING' }, false)).toMatchObject({ name: 'LI NING', passportNo: 'E0000000' })
  expect(stored(twin, true).passportNo).toBe('E0000000')
  expect(stored(twin, false).passportNo).toBe('E00000001')
  const onTheWayToLiNan = keepApart(formWith({ name: 'LI NA' }), { profiles, isTyping: true })
  expect(onTheWayToLiNan.storable.name).toBe('')
})

test('an arrival that has passed is a gap', () => {
  vi.useFakeTimers({ now: new Date('2026-12-30T04:00:00Z') })
  const stepsOf = (arrivalDate: string) =>
    useSteps({
      ...emptyMdacForm(),
      ...{ name: 'ZHANG SAN', sex: 'MALE', passportNo: 'E12345678', dob: '1990-01-02', passportExpiry: '2031-01-01' },
      ...{ email: 'a@b.cn', mobile: '13800138000', arrivalDate, departureDate: '2027-01-05', flightNo: 'MH389' },
      ...{ address1: '9 JALAN PINANG', postcode: '50450', city: 'KUALA LUMPUR' },
    })
  const [today, yesterday] = ['2026-12-30', '2026-12-29'].map(stepsOf)
  expect([today!.progressPercent.value, today!.allRequiredFilled.value]).toEqual([100, true])
  expect([yesterday!.progressPercent.value, yesterday!.allRequiredFilled.value]).toEqual([95, false])
  yesterday!.jumpToFirstUnfilled()
  expect(yesterday!.scrollTarget.value).toEqual({ id: 'f-arrivalDate' })
  vi.useRealTimers()
})
