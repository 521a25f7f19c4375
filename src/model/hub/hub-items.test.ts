/*
 * Checks how stored items turn into cards, cover, page sections and gallery slides, and how the
 * form of a fitness class is made ready for saving. Most items come from itemOf, which passes
 * loose fields through readHubItem, so these cases test that reading along with the builders. The
 * saving case starts from createBlankHubItem instead, as an editor's item would. Nothing is
 * carried from one case to the next.
 */
import { describe, expect, it } from 'vitest'
import { normalizeBusinessHours } from '../calendar/business-hours'
import { buildHubDetailSections, splitHubListText } from './hub-content'
import {
  applySwimItemCover,
  buildHubCardView,
  buildSwimGallerySlides,
  createBlankHubItem,
  normalizeSwimItemForm,
  resolveHubItemCoverRef,
} from './hub-items'
import { getHubSubMeta, hubPublishTitle } from './hub-tables'
import { readHubItem } from './read-hub-item'

/** An item as some server or an older version may have written it. */
const itemOf = (sub_category: string, fields: object) => readHubItem({ sub_category, ...fields })

describe('a card', () => {
  // Tags win over chips: without tags, 3 bedrooms and an area become the tag list; with them, the
  // beds stay a chip. 'constructor' is a name that objects inherit and must count as an unknown
  // kind, even with fields of the wrong type.
  it.each([
    ['whole-rent', { content: { bedrooms: 3, area: '80m²' } }, { tagList: ['3卧', '80m²'] }],
    ['share-room', { content: { beds: '2' }, tags: ['近地铁'] }, { tagList: ['近地铁'], chips: ['2'] }],
    ['kayak', { title_en: 'Kayak', tags: ['河'] }, { displayTitle: 'Kayak', theme: 'default', tagList: ['河'] }],
    ['constructor', { content: 'x', tags: 'x', images: {} }, { displayTitle: '未命名', chips: [], images: [] }],
    ['swim', { title: '体能', price_text: 'RM 9' }, { displayTitle: '体能', priceText: '', ratingIsNewListing: true }],
    ['swim', { content: { reviewCount: 9, rating: 4.6 } }, { displayTitle: '未命名', ratingNum: '4.6' }],
  ])('of kind %s with %j', (sub, fields, view) => {
    expect(buildHubCardView(itemOf(sub, fields), 0, 'en')).toMatchObject(view)
  })

  it('shows the cover once, in whatever form it is stored', () => {
    const cover_image = { key: 'hub/a.jpg', updatedAt: 1 }
    const images = ['https://api.test/uploads/hub/a.jpg', '', { key: 'hub/b.jpg', updatedAt: 2 }]
    const view = buildHubCardView(itemOf('fitness', { cover_image, images }), 0, 'en')
    // The first further picture is an address that contains the key of the cover, so it counts as
    // the same picture. The second is an empty place. That leaves the third behind the cover.
    expect(view.images).toEqual([cover_image, images[2]])
  })

  it('has a badge among the first three of its list when it is recommended', () => {
    const badge = (index: number, is_recommended: unknown) =>
      buildHubCardView(itemOf('fitness', { is_recommended }), index, 'en').sortBadge
    // Places count from 0, so 2 is the last with a badge. The 1 shows that a stored number is read
    // as a flag.
    expect([badge(2, 1), badge(3, true), badge(0, false)]).toEqual([true, false, false])
  })
})

it('shows staff the cover that waits for approval', () => {
  const ref = (key: string) => ({ key, updatedAt: 1 })
  // The empty homeImages offer no cover, so the search moves on to the cover of the change,
  // written here in camel case.
  const pending_content = { content: { homeImages: [] }, coverImage: ref('next') }
  const item = itemOf('fitness', { cover_image: ref('now'), hasPending: true, pending_content })
  expect(resolveHubItemCoverRef(item)?.key).toBe('next')
  expect(resolveHubItemCoverRef(item, { preferPending: false })?.key).toBe('now')
  // A change that says nothing of pictures falls back on the item's own cover.
  expect(resolveHubItemCoverRef({ ...item, pending_content: {} })?.key).toBe('now')
  const fitnessClass = itemOf('swim', { images: [ref('i')], content: { homeImages: [ref('h')] } })
  // In a fitness class the first home image goes before the further pictures.
  expect(resolveHubItemCoverRef(fitnessClass)?.key).toBe('h')
})

it('lists the sections of a page in their order, without empty ones', () => {
  // The blank highlight, the empty features and the stop without fields must leave no trace.
  const content = {
    address: 'KLCC',
    intro: '海岛',
    highlights: ['浮潜', ' '],
    features: [],
    duration: '1天',
    itinerary: [{ time: '09:00', text: '出发' }, {}],
  }
  expect(buildHubDetailSections('weekend', itemOf('weekend', { content }), 'zh-Hans')).toEqual([
    { type: 'kv', title: '行程概要', rows: [{ k: '行程时长', v: '1天' }] },
    { type: 'intro', title: '介绍', text: '海岛' },
    { type: 'list', title: '亮点', items: ['浮潜'] },
    { type: 'timeline', title: '行程安排', items: [{ time: '09:00', title: '出发', desc: '' }] },
    { type: 'contact', title: '地址', text: 'KLCC' },
  ])
  // The same content still holds an itinerary, but a shared room is no trip.
  expect(
    buildHubDetailSections('share-room', itemOf('share-room', { content }), 'en').map(({ type }) => type),
  ).not.toContain('timeline')
  expect(buildHubDetailSections('swim', itemOf('swim', { content }), 'en')).toEqual([])
})

describe('a fitness class', () => {
  it('is saved with a cover and a price text, and once only', () => {
    const item = {
      ...createBlankHubItem('sport', 'swim'),
      cover_image: 'a.jpg',
      content: { priceRm: '899', businessHoursSchedule: normalizeBusinessHours({}) },
    }
    const saved = normalizeSwimItemForm(item)
    expect(saved).toMatchObject({ cover_image: 'a.jpg', price_text: '现价 RM 899', content: { homeImages: ['a.jpg'] } })
    // A second pass must change nothing, or saving an untouched form would alter the item.
    expect(normalizeSwimItemForm(saved)).toEqual(saved)
    // Where both exist, the first home image replaces the cover, not the reverse. The price text
    // is kept because it isn't empty.
    expect(
      applySwimItemCover({ ...saved, content: { ...saved.content, homeImages: ['b.jpg', 'a.jpg'] } }),
    ).toMatchObject({ cover_image: 'b.jpg', price_text: '现价 RM 899' })
  })

  it('keeps tag and focus of each picture when places before it are empty', () => {
    // Tags and focus belong to places, not to pictures: b.jpg is in the second place and so takes
    // 教室 and 20, though it becomes the first slide.
    const content = { galleryLabels: ['前台', '教室'], galleryImageFocus: [{ x: 1 }, { x: 20 }], homeImages: ['h.jpg'] }
    const slides = buildSwimGallerySlides(itemOf('swim', { images: ['', 'b.jpg'], content }))
    expect(slides).toMatchObject([{ url: 'b.jpg', tag: '教室', focusX: 20 }])
    // With no picture in any place, the home images are used.
    expect(buildSwimGallerySlides(itemOf('swim', { images: [''], content }))).toMatchObject([{ url: 'h.jpg' }])
  })
})

it('names kinds and editors', () => {
  expect([hubPublishTitle('stay', 'share-room'), hubPublishTitle('sport', 'swim')]).toEqual([
    '发布到首页-住宿',
    '发布到首页',
  ])
  // An unknown kind is labelled with its own key.
  expect(getHubSubMeta('kayak')).toMatchObject({ key: 'kayak', label: 'kayak', icon: '📋', tagPresets: [] })
  expect(splitHubListText('泳池，健身房; 停车位\n保安；')).toEqual(['泳池', '健身房', '停车位', '保安'])
})
