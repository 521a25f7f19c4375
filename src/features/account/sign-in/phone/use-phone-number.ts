import { computed, ref, watch } from 'vue'
import { getAppLocale, t } from '@/locale/lookup'
import {
  getPhoneLengthRule,
  isValidLocalPhone,
  normalizeLocalPhoneDigits,
  PHONE_DIAL_COUNTRIES,
  phoneCountryIndex,
  type PhoneCountry,
} from '@/model/countries/phone-numbers'
import type { PhoneNumber } from '@/model/sign-in/calls'

/** The country of the phone numbers that a person types here. */
export function useCountry() {
  const code = ref('CN')
  const index = computed({
    get: () => phoneCountryIndex(code.value),
    set: chosen => (code.value = (PHONE_DIAL_COUNTRIES[chosen] ?? PHONE_DIAL_COUNTRIES[0]).code),
  })
  return { code, index, country: computed(() => PHONE_DIAL_COUNTRIES[index.value]!) }
}

export type CountryChoice = ReturnType<typeof useCountry>

/** A number that is being typed. */
export function usePhoneNumber({ country, code }: CountryChoice) {
  const digits = ref('')
  // At once, so that a number that is set together with its country stays.
  watch(code, () => (digits.value = ''), { flush: 'sync' })
  return {
    digits,
    isReady: computed(() => isValidLocalPhone(country.value, digits.value)),
    /** For the server. */
    number: computed<PhoneNumber>(() => ({ countryCode: code.value, phone: digits.value })),
  }
}

/**
 * The digits that count: no leading zero, no dial code in front of a number that was pasted, and no more of them than the
 * country's numbers have.
 */
export function keepPhoneDigits(country: PhoneCountry, typed: string): string {
  const dial = `+${country.dial}`
  // Numbers from a phone's contacts begin with a mark that nobody sees, and Chinese keyboards have signs of full width.
  const text = typed.normalize('NFKC').replace(/[^\d+]/g, '')
  const digits = normalizeLocalPhoneDigits(country, text.startsWith(dial) ? text.slice(dial.length) : text)
  return digits.slice(0, getPhoneLengthRule(country, digits).expected)
}

/** "3/11", or "5/9–11" as long as the length is open; nothing before the first digit. */
export function phoneCounter(country: PhoneCountry, digits: string): string {
  const { min, expected, known, max } = getPhoneLengthRule(country, digits)
  return digits && `${digits.length}/${known || min === max ? expected : `${min}–${max}`}`
}

export function phonePlaceholder({ code, placeholder, placeholderEn }: PhoneCountry): string {
  if (code === 'CN') return t('login.phonePlaceholder')
  const hint = getAppLocale() === 'en' ? placeholderEn : placeholder.replace(/\s/g, '')
  return t('login.phonePlaceholderCountry', { hint })
}
