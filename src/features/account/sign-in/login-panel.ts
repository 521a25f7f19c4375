/** What the surfaces and drawers of the login panel share. `LoginPanel` makes it, they take it. */
import { inject, onMounted, provide, ref, type InjectionKey } from 'vue'
import { errorCodeOf } from '../../../api/api-error'
import { translateMessage } from '../../../locale/lookup'
import { showToast, whileLoading } from '../../../phone/feedback'
import { onBackPress, usePageTimers } from '../../../phone/pages'
import { consumeLoginRedirectTab } from '../../../session/login-redirect'
import { isLoggedIn } from '../../../session/session-store'
import { switchToRememberedAccount } from '../../../session/switch-account'
import type { LoginResponse } from '../../../session/user'
import { useAction } from '../../../ui/use-action'
import type { PhoneNumber } from '../auth-calls'
import { finishLogin, MINE_TAB, openAfterLogin, welcome } from './finish-login'
import { useAccountUnlock } from '../remembered/use-account-unlock'
import { useAgreement } from './use-agreement'
import { useCarrierNumber } from './use-carrier-number'
import { useForgotPassword } from './use-forgot-password'
import { usePhoneForm } from './use-phone-form'
import { useCountry } from './use-phone-number'
import { forgetSessionOf, useRememberedAccounts, type AccountCard } from '../remembered/use-remembered-accounts'

export interface LoginPanelOptions {
  /** What the person was on the way to. */
  redirectUrl: string
  /** The panel is a part of another page, which stays. */
  embedded: boolean
  prefillPhone: string
  onLoggedIn: () => void
}

function createLoginPanel({ redirectUrl, embedded, prefillPhone, onLoggedIn }: LoginPanelOptions) {
  const { act, busy } = useAction()
  const { later } = usePageTimers()
  const agreement = useAgreement()
  const accounts = useRememberedAccounts()
  const lock = useAccountUnlock()
  const carrierNumber = useCarrierNumber()
  const country = useCountry()

  const phoneOpen = ref(prefillPhone !== '')
  const forgotOpen = ref(false)
  onBackPress(() => {
    const top = [forgotOpen, phoneOpen].find(drawer => drawer.value)
    if (top) top.value = false
    return top !== undefined
  })

  /** Every way to sign in afresh: the terms come first. */
  async function signIn(ask: () => Promise<LoginResponse | null>): Promise<void> {
    if (busy.value || !(await agreement.ensureAgreed())) return
    await act(
      async () => {
        const answer = await ask()
        if (answer) await finishLogin(answer, leave)
      },
      { failed: translateMessage('login.loginFailed'), toast: { duration: 3500 } },
    )
  }

  async function leave(): Promise<boolean> {
    const target = embedded ? consumeLoginRedirectTab() : redirectUrl
    if (target.startsWith('/')) return openAfterLogin(target)
    if (!embedded) return openAfterLogin(MINE_TAB)
    onLoggedIn()
    return true
  }

  const form = usePhoneForm({ country, signIn, openRemembered })
  const forgot = useForgotPassword(country, number => {
    forgetSessionOf(number)
    accounts.read()
    form.digits.value = number.phone
    form.password.value = ''
    form.lookAgain()
    forgotOpen.value = false
  })

  /** The number of an account that one tap opens needs no password. */
  function openRemembered(number: PhoneNumber): boolean {
    const card = accounts.find(number)
    if (!card || card.needsSignIn) return false
    showRemembered(card)
    form.digits.value = ''
    return true
  }

  function showRemembered({ account }: AccountCard): void {
    accounts.choose(account)
    phoneOpen.value = false
    showToast(translateMessage('login.accountHistoryUseOneTap'), { duration: 3200 })
  }

  // --- a remembered account -------------------------------------------------------------------------------------------

  let stopWaiting = () => {}

  async function enterRemembered(card: AccountCard): Promise<void> {
    stopWaiting()
    const result = await lock.unlock(card.account)
    accounts.read()
    if (result === 'sign-in') openForm(card)
    if (result !== 'open') return
    await act(async () => {
      try {
        const text = translateMessage('login.accountHistorySilentLogin')
        await whileLoading(text, () => switchToRememberedAccount(card.account))
      } catch (error) {
        return explainFailedSwitch(card, error)
      }
      if (await leave()) welcome()
    })
  }

  function explainFailedSwitch(card: AccountCard, error: unknown): void {
    accounts.read()
    const code = errorCodeOf(error)
    const message = error instanceof Error && error.message
    const text = code === 'ACCOUNT_DELETED' ? translateMessage('accountDeletion.deletedTitle') : message
    showToast(text || translateMessage('login.accountHistoryExpired'), { duration: 2200 })
    // Without network the account is as good as before: what went wrong can be read to its end first.
    if (code !== 'ACCOUNT_DELETED') stopWaiting = later(() => openForm(card), code === 'NEED_REAUTH' ? 400 : 2200)
  }

  function openForm({ account, number }: AccountCard): void {
    const card = accounts.cards.value.find(each => each.account === account)
    if (card && !card.needsSignIn) return showRemembered(card)
    country.code.value = number.countryCode
    form.digits.value = number.phone
    phoneOpen.value = true
  }

  form.digits.value = prefillPhone.slice(0, country.country.value.localMax)
  onMounted(() => {
    if (!embedded && isLoggedIn()) void leave()
  })

  return {
    busy,
    agreement,
    accounts,
    lock,
    carrierNumber,
    country,
    phoneOpen,
    forgotOpen,
    form,
    forgot,
    signIn,
    enterRemembered,
  }
}

const PANEL: InjectionKey<ReturnType<typeof createLoginPanel>> = Symbol('login panel')

export function provideLoginPanel(options: LoginPanelOptions) {
  const panel = createLoginPanel(options)
  provide(PANEL, panel)
  return panel
}

export function useLoginPanel() {
  return inject(PANEL)!
}
