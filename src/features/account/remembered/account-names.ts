/** How a remembered account is shown. Its name is the phone number as the server gives it, with or without dial code. */
import { PHONE_DIAL_COUNTRIES, type PhoneCountry } from '@/model/countries/phone-numbers'
import type { RememberedAccount } from '@/session/accounts/remembered-accounts'
import { maskPhoneNumber } from '@/session/user'

/** "+60123456789" as "60" and "123456789". An unknown dial code stays with the number. */
export function splitAccountPhone(account: string): { dial: string; local: string } {
  const text = account.trim()
  if (text.startsWith('+')) {
    const dial = PHONE_DIAL_COUNTRIES.find(country => text.startsWith(`+${country.dial}`))?.dial
    return dial ? { dial, local: text.slice(dial.length + 1) || text } : { dial: '', local: text.slice(1) }
  }
  if (/^1\d{10}$/.test(text)) return { dial: '86', local: text }
  return { dial: '', local: text.replace(/\D/g, '') || text }
}

export interface AccountNames {
  /** The first one of the table for a dial code that isn't in it. */
  country: PhoneCountry
  /** "+60", or "" */
  dial: string
  name: string
  /** "138****8000" */
  maskedPhone: string
}

export function namesOfAccount({ account, nickName }: Pick<RememberedAccount, 'account' | 'nickName'>): AccountNames {
  const { dial, local } = splitAccountPhone(account)
  return {
    country: PHONE_DIAL_COUNTRIES.find(country => country.dial === dial) ?? PHONE_DIAL_COUNTRIES[0],
    dial: dial && `+${dial}`,
    name: nickName || local || maskPhoneNumber(account),
    maskedPhone: maskPhoneNumber(local.replace(/\D/g, '')) || '****',
  }
}
