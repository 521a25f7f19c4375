import { computed, onScopeDispose, shallowRef } from 'vue'
import { appEventBus } from '@/base/event-bus'
import type { PhoneNumber } from '@/model/sign-in/calls'
import { onPageShow } from '@/phone/pages'
import { hasPatternLock, isBiometricLoginEnabled } from '@/session/accounts/quick-unlock'
import {
  isRememberedSessionExpired,
  listRememberedAccounts,
  markAccountRememberedAfterLogout,
  type RememberedAccount,
} from '@/session/accounts/remembered-accounts'
import { namesOfAccount, splitAccountPhone, type AccountNames } from './account-names'

/** A remembered account as this phone shows it. */
export interface AccountCard extends AccountNames {
  entry: RememberedAccount
  account: string
  number: PhoneNumber
  /** Its tokens are gone or void: only a fresh sign-in opens it. */
  needsSignIn: boolean
  hasBiometric: boolean
  hasPattern: boolean
}

function toCard(entry: RememberedAccount): AccountCard {
  const { account } = entry
  const names = namesOfAccount(entry)
  return {
    ...names,
    entry,
    account,
    number: { countryCode: names.country.code, phone: splitAccountPhone(account).local.replace(/\D/g, '') },
    needsSignIn: entry.rememberedAfterLogout || isRememberedSessionExpired(entry),
    hasBiometric: isBiometricLoginEnabled(account),
    hasPattern: hasPatternLock(account),
  }
}

/** The accounts to pick from, newest first. Read them again after every change to one, its locks included. */
export function useRememberedAccounts() {
  const cards = shallowRef<readonly AccountCard[]>([])
  const chosen = shallowRef('')
  const placeOf = (account: string) => cards.value.findIndex(card => card.account === account)
  const index = computed({
    get: () => Math.max(0, placeOf(chosen.value)),
    set: place => (chosen.value = cards.value[place]?.account ?? ''),
  })

  /** Leaves out accounts whose session has run out, unless they are kept for a fresh sign-in. */
  function read(): void {
    cards.value = listRememberedAccounts()
      .map(toCard)
      .filter(card => !card.needsSignIn || card.entry.rememberedAfterLogout)
  }

  onPageShow(read)
  onScopeDispose(appEventBus.on('account_data_forgotten', read))
  return {
    cards,
    index,
    card: computed(() => cards.value[index.value]),
    choose: (account: string) => (chosen.value = account),
    read,
    find: (number: PhoneNumber) => cards.value.find(card => isNumberOf(card, number)),
  }
}

function isNumberOf({ dial, number }: AccountCard, { countryCode, phone }: PhoneNumber): boolean {
  return number.phone === phone && (!dial || number.countryCode === countryCode)
}

/** A new password has ended the session that this phone remembers. */
export function forgetSessionOf(number: PhoneNumber): void {
  const card = listRememberedAccounts()
    .map(toCard)
    .find(each => isNumberOf(each, number))
  if (card) markAccountRememberedAfterLogout(card.entry)
}
