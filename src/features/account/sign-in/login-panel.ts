/** What the surfaces and drawers of the login panel share. `LoginPanel` makes it, they take it. */
import { inject, provide, ref, type InjectionKey } from 'vue'
import { t } from '@/locale/lookup'
import { phoneCountryIndex } from '@/model/countries/phone-numbers'
import type { PhoneNumber } from '@/model/sign-in/calls'
import { showToast } from '@/phone/layers/feedback'
import { goBack, onBackPress, onPageShow, useIsOnTop } from '@/phone/pages'
import { consumeLoginRedirectTab, PAGE_BENEATH } from '@/session/login-redirect'
import { isLoggedIn } from '@/session/session-store'
import type { LoginResponse } from '@/session/user'
import { useAction } from '@/ui/use-action'
import { forgetSessionOf, useRememberedAccounts } from '../remembered/use-remembered-accounts'
import { canAskCarrier, signInByCarrier } from './providers/carrier-sign-in'
import { finishLogin, MINE_TAB, openAfterLogin } from './finish-login'
import { useAgreement } from './agreement/use-agreement'
import { useCarrierNumber } from './providers/use-carrier-number'
import { useForgotPassword } from './forgot-password/use-forgot-password'
import { usePhoneForm } from './phone/use-phone-form'
import { useCountry } from './phone/use-phone-number'
import { useRememberedSignIn } from './use-remembered-sign-in'

interface LoginPanelOptions {
  /** What the person was on the way to. */
  redirectUrl: string
  /** The panel is a part of another page, which stays. */
  embedded: boolean
  prefillPhone: string
  prefillCountry: string
  onLoggedIn: () => void
}

function createLoginPanel(options: LoginPanelOptions) {
  const { redirectUrl, embedded, prefillPhone, prefillCountry, onLoggedIn } = options
  const isOnTop = useIsOnTop()
  const { act, busy } = useAction()
  const agreement = useAgreement()
  const accounts = useRememberedAccounts()
  const country = useCountry()

  const phoneOpen = ref(prefillPhone !== '')
  const forgotOpen = ref(false)
  /** In place of the remembered accounts. */
  const othersShown = ref(false)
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
      { failed: t('login.loginFailed'), toast: { duration: 3500 } },
    )
  }

  const carrierNumber = useCarrierNumber()

  async function signInWithOwnNumber(): Promise<void> {
    if (canAskCarrier()) return signIn(signInByCarrier)
    carrierNumber.value = null
    showToast(t('login.mobileDataOff'))
  }

  async function leave(): Promise<boolean> {
    // Also when it is not followed: it belongs to this sign-in and not to a later one.
    const remembered = consumeLoginRedirectTab()
    // Whoever went on to another page while the answer was under way stays there.
    if (!isOnTop()) return true
    const target = embedded ? remembered : redirectUrl
    if (target === PAGE_BENEATH) {
      await goBack()
      return true
    }
    if (target.startsWith('/')) return openAfterLogin(target)
    if (!embedded) return openAfterLogin(MINE_TAB)
    onLoggedIn()
    return true
  }

  const form = usePhoneForm({ country, signIn, showRemembered })
  country.index.value = phoneCountryIndex(prefillCountry)
  form.digits.value = prefillPhone.slice(0, country.country.value.localMax)

  const forgot = useForgotPassword(country, number => {
    forgetSessionOf(number)
    accounts.read()
    form.digits.value = number.phone
    form.password.value = ''
    form.lookAgain()
    forgotOpen.value = false
  })

  /** An account that one tap opens needs no password. False when this phone has none with this number. */
  function showRemembered(number: PhoneNumber): boolean {
    const card = accounts.find(number)
    if (!card || card.needsSignIn) return false
    accounts.choose(card.account)
    phoneOpen.value = othersShown.value = false
    form.digits.value = ''
    showToast(t('login.accountHistoryUseOneTap'), { duration: 3200 })
    return true
  }

  function openForm(number: PhoneNumber): void {
    if (showRemembered(number)) return
    country.code.value = number.countryCode
    form.digits.value = number.phone
    phoneOpen.value = true
  }

  // Also for whoever was signed in while another page covered this one.
  onPageShow(() => {
    if (!embedded && isLoggedIn()) void leave()
  })

  return {
    busy,
    agreement,
    accounts,
    remembered: useRememberedSignIn({ accounts, act, leave, openForm }),
    carrierNumber,
    signInWithOwnNumber,
    country,
    phoneOpen,
    forgotOpen,
    othersShown,
    form,
    forgot,
    signIn,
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
