/*
 * Lists the brand's sections in a fixed order, each with message keys for its name and slogan, not
 * finished texts, so that the words can follow the language.
 */
import type { MessageKey } from '@/locale/lookup'

interface BrandSection {
  /** Names its drawing too. */
  key: string
  name: MessageKey
  slogan: MessageKey
}

/**
 * The tuple type demands at least one section, so `BRAND_SECTIONS[0]` is never undefined to the
 * type checker.
 */
export const BRAND_SECTIONS: readonly [BrandSection, ...BrandSection[]] = [
  {
    key: 'english',
    name: 'cart.categoryEnglish',
    slogan: 'login.sloganEnglish',
  },
  {
    key: 'stay',
    name: 'cart.categoryStay',
    slogan: 'login.sloganStay',
  },
  {
    key: 'sport',
    name: 'login.sports',
    slogan: 'login.sloganSport',
  },
  {
    key: 'travel',
    name: 'cart.categoryTravel',
    slogan: 'login.sloganTravel',
  },
  {
    key: 'life',
    name: 'cart.categoryLife',
    slogan: 'login.sloganLife',
  },
]
