import type { MessagePair } from '@/locale/family'

interface BrandSection {
  /** Names its drawing too. */
  key: string
  name: MessagePair
  slogan: MessagePair
}

export const BRAND_SECTIONS: readonly [BrandSection, ...BrandSection[]] = [
  {
    key: 'english',
    name: ['英语', 'English'],
    slogan: ['沉浸式英语环境，敢开口、敢表达', 'Immersive English — speak with confidence'],
  },
  {
    key: 'stay',
    name: ['住宿', 'Stay'],
    slogan: ['精选安心住宿，让孩子宾至如归', 'Handpicked cozy stays, feel at home'],
  },
  {
    key: 'sport',
    name: ['运动', 'Sports'],
    slogan: ['阳光户外运动，活力伴成长', 'Sunshine sports that grow with kids'],
  },
  {
    key: 'travel',
    name: ['旅游', 'Travel'],
    slogan: ['边游边学，玩转马来西亚', 'Learn while you explore Malaysia'],
  },
  {
    key: 'life',
    name: ['生活', 'Life'],
    slogan: ['融入当地生活，看见更大的世界', 'Live local, see a bigger world'],
  },
]
