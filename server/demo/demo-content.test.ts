/*
 * Holds the demo content against the models that the app itself reads it with. One server is
 * opened for the whole run, and the tests only read from it, so their order does not matter. Most
 * compare a stored record with what a model makes of it: content that would be reshaped, dropped
 * or left blank fails here. Others check rules between fields, such as class times against opening
 * hours.
 */
import { expect, test } from 'vitest'
import { computeBusinessOpenStatus, normalizeBusinessHours } from '@/model/calendar/business-hours'
import { clockTimeToMinutes } from '@/model/calendar/clock-time'
import { normalizeEnrollmentCalendar } from '@/model/calendar/special-dates'
import { buildEnrollmentDisplay } from '@/model/classes/class-views'
import { normalizeEnrollmentConfig } from '@/model/classes/classes'
import { teachingMaterialsPayload } from '@/model/faculty/materials'
import { normalizeTeacherList } from '@/model/faculty/teachers'
import { readHubItem } from '@/model/hub/read-hub-item'
import { buildHubCardView, normalizeSwimItemForm } from '@/model/hub/hub-items'
import { normalizeCertTagList } from '@/model/institution/certificates'
import { buildHomeInstitutionCard } from '@/model/institution/home/home-card'
import type { InstitutionRecord } from '@/model/institution/institution'
import { readInstitution } from '@/model/institution/read-institution'
import { normalizeIntroImageRefs } from '@/model/institution/intro-images'
import { normalizeReviewRecord } from '@/model/reviews/reviews'
import { amountsByKind, composeTuitionTable } from '@/model/tuition/tuition-table'
import { openTestServer } from '../core/test-server'
import { HubItems } from '../hub/records'
import { InstitutionOptions } from '../institutions/option-library-records'
import { publicRecordOf } from '../institutions/public-institutions'
import { InstitutionContents } from '../institutions/records'
import { publicReview } from '../reviews/public-reviews'
import { Reviews } from '../reviews/records'

const { services } = await openTestServer()
const { db } = services
const contents = db.collection(InstitutionContents).find()
/**
 * Goes through text, as a record does on its way to a browser: properties that are undefined
 * vanish, so they cannot upset a comparison.
 */
const json = (value: unknown) => JSON.parse(JSON.stringify(value)) as unknown

/** One record is as old phones have saved it. */
const OLD = 109

// Each normalizer must return the stored value as it was. Demo content that is not in the present
// form would otherwise change at the first save in an editor.
test('an editor that loads and saves a school of the demo content changes nothing', () => {
  const normalizers: Partial<Record<keyof InstitutionRecord, (value: unknown) => unknown>> = {
    businessHoursSchedule: normalizeBusinessHours,
    certTags: normalizeCertTagList,
    enrollmentCalendar: normalizeEnrollmentCalendar,
    introImages: normalizeIntroImageRefs,
  }
  const { regionOptions, homeSloganTagOptions } = db.read(InstitutionOptions)
  for (const { institutionId, content } of contents) {
    // This record is in an old form on purpose and would be reshaped; its card has a test of its
    // own below.
    if (institutionId === OLD) continue
    // The reader may add fields, but must keep those that are stored.
    expect(json(readInstitution(content)), `school ${institutionId}`).toMatchObject(content)
    for (const [field, normalize] of Object.entries(normalizers)) {
      const stored = content[field as keyof InstitutionRecord]
      // Stricter than the check above: not even an added default passes. Fields that a school
      // leaves out are skipped.
      if (stored !== undefined) expect(json(normalize(stored)), `${field} of ${institutionId}`).toEqual(stored)
    }
    const { region, homeSloganTags = [], tuitionCurrency, tuitionTable = {} } = content
    // The region and the slogan tags must be keys of the option library. A school without tags
    // passes.
    expect(regionOptions.map(({ key }) => key)).toContain(region)
    expect(homeSloganTagOptions.map(({ key }) => key)).toEqual(expect.arrayContaining(homeSloganTags))
    // Entries without a price are left out first, since the table is rebuilt from its amounts
    // alone.
    const priced = Object.fromEntries(Object.entries(tuitionTable).filter(([, price]) => price))
    expect(composeTuitionTable(amountsByKind(tuitionTable), tuitionCurrency ?? 'RM')).toEqual(priced)
    const { teachers = [], teachingMaterials: materials = [] } = content
    // Both lists go into one comparison; a school without teachers or materials compares empty
    // lists.
    expect([normalizeTeacherList(teachers), teachingMaterialsPayload(materials)]).toEqual([teachers, materials])
  }
})

test('no class meets while its school is closed, and no period has two prices', () => {
  for (const { institutionId, content } of contents) {
    const classes = Object.values(normalizeEnrollmentConfig(content.enrollmentConfig).classes)
    // The school's own table and that of each class are checked alike.
    for (const table of [content.tuitionTable, ...classes.map(({ tuitionTable }) => tuitionTable)]) {
      const { weeks, months } = amountsByKind(table)
      // Four weeks count as a month: a key that begins with 8 gives "2月" and clashes if `months`
      // has that too. One that begins with 6 gives "1.5月".
      const pricedTwice = Object.keys(weeks).filter(week => `${parseInt(week) / 4}月` in months)
      expect(pricedTwice, `tuition of ${institutionId}`).toEqual([])
    }
    for (const { time, sharedDays, dayActivities } of classes.flatMap(({ schedule }) => schedule)) {
      // Days come from the shared list and from the keys of the single days, which are strings,
      // hence `Number(day)` below. A slot without a time has no days to check.
      for (const day of time ? [...sharedDays, ...Object.keys(dayActivities)] : []) {
        const [start = 0, end = 0] = time.split('-').map(clockTimeToMinutes)
        // The last minute of the class is tested, not its end, so a class may end just as the
        // school closes. From 09:00 to 12:00 these are minutes 540 and 719.
        for (const minute of [start, end - 1]) {
          // 4 January 2026 is a Sunday. Schools open by Malaysian time, eight hours ahead of UTC.
          const moment = Date.UTC(2026, 0, 4 + Number(day), -8, minute)
          // `Date.UTC` carries what is out of range: day 1 at minute 540 becomes 5 January, 01:00
          // UTC, which is 09:00 in Malaysia.
          const { isOpen } = computeBusinessOpenStatus(content.businessHoursSchedule!, moment, 'en')
          expect(isOpen, `${institutionId} on day ${day}, ${time}`).toBe(true)
        }
      }
    }
  }
})

test('families see the same classes as if the whole record had come to them', () => {
  for (const { content } of contents) {
    // The public record passes through JSON as on its way to a phone. What it leaves out must not
    // matter to the classes; other parts of the display are not compared.
    const { classes } = buildEnrollmentDisplay(readInstitution(json(publicRecordOf(content))))
    expect(classes).toEqual(buildEnrollmentDisplay(readInstitution(content)).classes)
  }
})

test('old records have cards, too', () => {
  const old = contents.find(({ institutionId }) => institutionId === OLD)!.content
  // These values belong to this one record, so whoever edits it in the demo content has to adapt
  // them.
  expect(buildHomeInstitutionCard({ ...old, id: OLD }, 0, { locale: 'zh-Hans' })).toMatchObject({
    coverRef: { key: 'demo/scenes/lesson-art.svg' },
    tuitionLabel: '一周',
    tuitionAmount: 'RM 300',
    classLine: '6人班',
    homeSloganTags: ['近轻轨'],
  })
})

test('every service has a card, and every review its words', () => {
  for (const item of db.collection(HubItems).find()) {
    const card = buildHubCardView(readHubItem(item), 0, 'zh-Hans')
    // Where `priceText` is empty, the price of the swim row counts.
    const price = card.priceText || card.swimPriceRowPrice
    // A card without images fails as well, since a length of 0 is false. The title names the card
    // that failed.
    expect([card.displayTitle, price, card.images.length, card.regionDisplay].every(Boolean), card.displayTitle).toBe(
      true,
    )
    if (item.sub_category === 'swim') expect(json(normalizeSwimItemForm(item))).toEqual(item)
  }
  for (const review of db.collection(Reviews).find()) {
    // The review takes the way to a family's phone: first the public form, then the normalizer. A
    // null result would fail right here.
    const { content, rating, images, followups } = normalizeReviewRecord(publicReview(db, review))!
    expect({ content, rating }).toEqual({ content: review.content, rating: review.rating })
    // Just the number is compared, not the form of each image.
    expect(images).toHaveLength(review.images.length)
    for (const { createdAt } of followups) expect(createdAt).toMatch(/^\d{4}年/)
  }
})
