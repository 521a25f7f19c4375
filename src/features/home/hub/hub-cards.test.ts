import { expect, test } from 'vitest'
import { createBlankHubItem } from '@/model/hub/hub-items'
import { buildLocalHubCard, localizePriceText, matchesKeyword } from './hub-cards'

test('an English card has the English words that there are, and is found by those of both languages', () => {
  const room = {
    ...createBlankHubItem('stay', 'share-room'),
    title: '安静书房间',
    title_en: 'A quiet study room',
    region: '赛城',
    tags: ['近地铁', '有猫'],
  }
  const options = {
    regionOptions: [{ key: '赛城', zh: '赛城', en: 'Cyberjaya' }],
    homeSloganTagOptions: [{ key: '近地铁', zh: '近地铁', en: 'Near the train' }],
  }
  const card = buildLocalHubCard(room, 0, 'en', options)
  expect(card).toMatchObject({
    displayTitle: 'A quiet study room',
    regionDisplay: 'Cyberjaya',
    tagList: ['Near the train', '有猫'],
  })
  const keywords = ['书房', ' STUDY', 'cyber', '有猫', '']
  expect([...keywords, '公寓'].filter(keyword => matchesKeyword(card, keyword))).toEqual(keywords)
  expect(buildLocalHubCard({ ...room, title_en: '' }, 0, 'en', options).displayTitle).toBe('安静书房间')
})

test.each([
  ['RM 950/床位/月', 'RM 950/bed/month'],
  ['RM 98/人起', 'from RM 98/person'],
  ['RM 100/3~4 个', 'RM 100/3~4 pcs'],
  ['RM 180/节（两人）', 'RM 180/节（两人）'],
  ['', ''],
])('"%s" is "%s" in English', (text, english) => {
  expect(localizePriceText(text, 'en')).toBe(english)
})
