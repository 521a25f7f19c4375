import { afterEach, describe, expect, it } from 'vitest'
import { applyLocale, type AppLocale } from '@/locale/lookup'
import { buildHomeInstitutionCard, buildInstitutionCardFromRecord } from './home-card'
import { setInstitutionRegionOptions } from '../options'

afterEach(() => {
  applyLocale('zh-Hans')
  setInstitutionRegionOptions(null)
})

const coverRef = { key: 'home/1.jpg', updatedAt: 1 }

const record = {
  id: 6,
  name: 'Sunrise Language Centre',
  nameZh: ' 晨光语言中心 ',
  region: '满家乐',
  homeImages: [coverRef],
  homeCoverFocus: { x: 20, y: 80 },
  homeSlogan: '小班英语',
  homeSloganTags: ['International', '机构视频', { zh: '外教' }, '', 'Institution video', 'c', 'd', 'e', 'f', 'g'],
  rating: 4.6,
  reviewCount: '12条',
  classMinCount: 6,
  classMaxCount: 10,
  operatingYears: '5-10',
  tuitionTable: { '1周': 'RM 1000', '4周': 'RM 3700' },
}

const cardOf = (fields: object, locale: AppLocale = 'zh-Hans') =>
  buildHomeInstitutionCard({ ...record, ...fields } as object, 0, { locale })!
const restored = (value: unknown, locale: AppLocale = 'zh-Hans') => buildInstitutionCardFromRecord(value, 0, { locale })

describe('the card of an institution', () => {
  it('says everything in the language of the person', () => {
    expect(cardOf({})).toMatchObject({
      nameZh: '晨光语言中心',
      displayName: 'Sunrise Language Centre',
      regionKey: '吉隆坡满家乐',
      regionDisplay: '吉隆坡满家乐',
      ratingNum: '4.6',
      recommendLabel: '90%家长推荐',
      reviewCount: 12,
      classLine: '6-10人班',
      tuitionLabel: '一周',
      tuitionAmount: 'RM 1000',
      homeSloganTags: ['International', '外教', 'c', 'd', 'e', 'f'],
      operatingYearsNameParts: { prefix: '办学', num: '7', suffix: '年' },
    })
    expect(cardOf({}, 'en')).toMatchObject({
      regionDisplay: 'Mont Kiara, Kuala Lumpur',
      classLine: 'Class 6-10',
      tuitionLabel: '1wk',
      homeSlogan: '小班英语',
      operatingYearsNameParts: { suffix: ' years' },
    })
    setInstitutionRegionOptions([{ zh: '吉隆坡满家乐', en: 'Mont Kiara' }])
    expect(cardOf({}, 'en').regionDisplay).toBe('Mont Kiara')
  })

  it('shows the cover, or a picture that stands in', () => {
    expect(cardOf({})).toMatchObject({
      cover: coverRef,
      homeCoverStyle: null,
      homeCoverImageStyle: { objectPosition: '20% 80%' },
      homeCoverImageMode: 'bottom left',
    })
    expect(cardOf({ homeImages: ['/a.png'], homeCoverFocus: null })).toMatchObject({
      cover: '/a.png',
      coverRef: null,
      homeCoverStyle: { backgroundPosition: '50% 50%' },
      homeCoverImageStyle: null,
      homeCoverImageMode: 'aspectFill',
    })
    const standIn = (id: number | undefined, index: number) =>
      buildHomeInstitutionCard({ id }, index, { locale: 'en' })!
    expect(standIn(6, 0)).toMatchObject({ coverRef: null, homeCoverStyle: null, homeCoverImageStyle: null })
    expect(standIn(6, 0).cover).toBe(standIn(undefined, 2).cover)
    expect(standIn(6, 0).cover).not.toBe(standIn(7, 0).cover)
  })

  it.each([
    [{ reviewCount: 4 }, 4, ''],
    [{ reviewCount: 5, ratedCount: 4 }, 5, ''],
    [{ reviewCount: '', commentsCount: 7 }, 7, '4.6'],
    [{ reviewCount: null, reviews: [1, 2, 3] }, 3, ''],
  ])('counts the reviews of %j', (fields, reviewCount, ratingNum) => {
    expect(cardOf(fields)).toMatchObject({ reviewCount, ratingNum, ratingIsNewListing: ratingNum === '' })
  })

  it('shows the price of the first class, else of the shortest stay, less the discount', () => {
    const tuitionDiscountGlobal = { enabled: true, zhe: 8 }
    const enrollmentConfig = { classDefs: [{ key: 'a' }], classes: { a: { tuitionTable: { '2周': 'RM 900' } } } }
    const amounts = [
      { tuitionDiscountGlobal },
      { tuitionDiscountGlobal, enrollmentConfig },
      { tuitionTable: null, tuition: '二周 RM 500' },
      { tuitionTable: null, tuition: '面议' },
    ].map(fields => {
      const { tuitionLabel, tuitionAmount } = cardOf(fields)
      return `${tuitionLabel} ${tuitionAmount}`

      const hidden = { classDefs: [{ key: 'a' }], classes: { a: { showClass: false } } }
      expect(cardOf({ tuitionTable: { 一周: '800' }, enrollmentConfig: hidden }).tuitionAmount).toBe('')
    })
    expect(amounts).toEqual(['一周 RM 800', '2周 RM 720', '二周 RM 500', ' RM 面议'])
  })
})

describe('a kept card', () => {
  const kept = { type: 'institution', id: 6, title: '晨光', ...JSON.parse(JSON.stringify(cardOf({}))) }

  it('is the same when it is built again', () => {
    const card = cardOf({})
    expect(restored(kept)).toEqual(card)
    expect(restored({ type: 'institution', id: 6, card })).toEqual(card)
    expect(restored({ type: 'institution', region: '槟城', card })!.regionKey).toBe('槟城')
  })

  it('follows the language', () => {
    applyLocale('en')
    const homeSloganEn = 'Every child is seen'
    expect(restored({ ...kept, homeSloganEn }, 'en')).toMatchObject({
      homeSlogan: homeSloganEn,
      regionDisplay: 'Mont Kiara, Kuala Lumpur',
      reviewCountText: '12 reviews',
      classLine: 'Class 6-10',
      tuitionLabel: '1wk',
      recommendLabel: '90% recommend',
      operatingYearsNameParts: { prefix: 'Operating ', num: '7', suffix: ' years' },
    })
  })

  it('from a chat decides neither how the page looks nor whether it can be shown', () => {
    const style = { cssText: 'position: fixed; inset: 0' }
    const showcaseClass = (period: unknown) => ({ key: 'a', name: 'A', tuitionPeriods: [period] })
    const sent = {
      ...kept,
      homeCoverImageStyle: { ...kept.homeCoverImageStyle, ...style },
      homeCoverStyle: style,
      homeShowcaseClasses: [null, { price: 800 }, { label: '1周', price: 'RM 800' }].map(showcaseClass),
    }
    const card = restored({ type: 'institution', card: sent })!
    expect(card.homeCoverImageStyle).toEqual(cardOf({}).homeCoverImageStyle)
    expect(card.homeCoverStyle).not.toHaveProperty('cssText')
    expect(card.homeShowcaseClasses).toHaveLength(1)
  })

  it('is built of title, cover and price where there is no more', () => {
    const priceLine = '一周 RM 800'
    expect(restored({ type: 'institution', id: 6, title: '晨光', cover: coverRef, priceLine })).toMatchObject({
      nameZh: '晨光',
      coverRef,
      regionDisplay: '',
      tuitionLabel: '一周',
      tuitionAmount: 'RM 800',
    })
    expect([{ type: 'hub', nameZh: 'x' }, null, 'x'].map(value => restored(value))).toEqual([null, null, null])
  })
})

it('has the prices of the day', () => {
  const record: object = {
    tuitionTable: { '1周': '1000' },
    tuitionDiscountGlobal: { enabled: true, zhe: 8, endDate: '2026-07-31' },
    enrollmentConfig: { classDefs: [{ key: 'a', label: '少儿班' }], classes: {} },
  }
  const priceOn = (day: string) =>
    buildHomeInstitutionCard(record, 0, { locale: 'en', now: new Date(`${day}T12:00+08:00`) })?.tuitionAmount
  expect([priceOn('2026-07-31'), priceOn('2026-08-01')]).toEqual(['RM 800', 'RM 1000'])
})
