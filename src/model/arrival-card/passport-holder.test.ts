import { expect, test } from 'vitest'
import { blankMdacForm, type MdacForm } from './form'
import { cardOfPassport } from './passport-holder'

const formWith = (fields: Partial<MdacForm>) => ({ ...blankMdacForm(), ...fields })
const father = { name: 'LI HUA', nameZh: '李华', passportNo: 'E1', dob: '1985-01-02' }
const mother = { name: 'WANG MIN', nameZh: '王敏', passportNo: 'E2', dob: '1986-03-04' }
const twin = { name: 'LI XINYI', nameZh: '李欣怡', passportNo: 'E3', dob: '2016-05-06' }
const others = [{ id: 'mother', form: formWith(mother) }]

test.each<[string, Partial<MdacForm>, Partial<MdacForm>, string]>([
  ['a typing error', { ...father, passportNo: 'E9' }, father, 'open'],
  ['a renewed passport with a new spelling', { ...father, name: 'LV HUA' }, { ...father, passportNo: 'E9' }, 'open'],
  ['a name alone that was misspelled', { name: 'LEE HUA' }, father, 'open'],
  ['a name alone of a sister', { name: 'LI MEI' }, father, 'new'],
  ['a name alone of somebody else', { name: 'ZHAO MEI' }, father, 'new'],
  ['somebody in the list', father, mother, 'mother'],
  ['their renewed passport, on a new card', {}, { ...mother, passportNo: 'E9' }, 'mother'],
  ['somebody new', father, twin, 'new'],
  ['a twin whose name sounds the same', twin, { ...twin, nameZh: '李心怡', passportNo: 'E4' }, 'new'],
  ['somebody new, whose name could not be read', father, { ...twin, name: '', nameZh: '' }, 'new'],
])('a passport belongs on its holder’s card: %s', (_, open, passport, expected) => {
  const card = cardOfPassport(formWith(passport), formWith(open), others)
  expect(typeof card === 'string' ? card : card.id).toBe(expected)
})
