import type { MessageKey } from '@/locale/lookup'

interface BrandSection {
  /** Names its drawing too. */
  key: string
  name: MessageKey
  slogan: MessageKey
}

export const BRAND_SECTIONS: readonly [BrandSection, ...BrandSection[]] = [
  {
    key: 'english',
    name: 'cart.categoryEnglish',
    slogan: 'login.immersiveEnglishSpeakWithConfidence',
  },
  {
    key: 'stay',
    name: 'cart.categoryStay',
    slogan: 'login.handpickedCozyStaysFeelAt',
  },
  {
    key: 'sport',
    name: 'login.sports',
    slogan: 'login.sunshineSportsThatGrowWith',
  },
  {
    key: 'travel',
    name: 'cart.categoryTravel',
    slogan: 'login.learnWhileYouExploreMalaysia',
  },
  {
    key: 'life',
    name: 'cart.categoryLife',
    slogan: 'login.liveLocalSeeABigger',
  },
]
