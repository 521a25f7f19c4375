/*
 * Builds one room's card in English and checks its texts, the words a search looks through, and
 * the fall back to the Chinese title.
 */
import { expect, test } from 'vitest'
import { createBlankHubItem } from '@/model/hub/hub-items'
import { buildLocalHubCard, hubCardWords } from './hub-cards'

test('an English card has the English words that there are, and is found by those of both languages', () => {
  const room = {
    ...createBlankHubItem('stay', 'share-room'),
    title: '安静书房间',
    title_en: 'A quiet study room',
    region: '赛城',
    tags: ['近地铁', '有猫'],
  }
  // '有猫' has no option here, so its tag must stay as it was written.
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
  const keywords = ['书房', 'study', 'cyber', '赛城', '近地铁', 'near the train', '有猫']
  // '公寓' stands nowhere in the room, so the filter must drop it and keep the other seven in order.
  expect([...keywords, '公寓'].filter(keyword => hubCardWords(room, options).includes(keyword))).toEqual(keywords)
  expect(buildLocalHubCard({ ...room, title_en: '' }, 0, 'en', options).displayTitle).toBe('安静书房间')
})
