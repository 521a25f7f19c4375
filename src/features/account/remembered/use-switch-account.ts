/*
 * Lists the remembered accounts that open without a password and moves the session to the one
 * picked. A pick of another account marks its card, passes that account's lock, then switches
 * under a loading layer, and on success opens the index tab. A failed unlock or switch ends in one
 * dialog, while a refused lock ends quietly; both put the mark back on the signed-in account.
 */
import { computed, ref } from 'vue'
import { errorCodeOf } from '@/api/api-error'
import { t } from '@/locale/lookup'
import { showDialog, showToast, whileLoading } from '@/phone/layers/feedback'
import { goBack, onPageShow, pageUrl, pushPage, switchTab, usePageTimers } from '@/phone/pages'
import { ensureLogin } from '@/session/login-redirect'
import { prepareSignInWithOtherAccount } from '@/session/logout'
import { forgetRememberedAccount } from '@/session/accounts/remembered-accounts'
import { getCurrentUser } from '@/session/session-store'
import { currentAccountPhone, makeNeedReauthError, switchToRememberedAccount } from '@/session/accounts/switch-account'
import { useAction } from '@/ui/use-action'
import { MINE_TAB } from '../sign-in/finish-login'
import { useAccountUnlock } from './use-account-unlock'
import { useRememberedAccounts, type AccountCard } from './use-remembered-accounts'

export function useSwitchAccount() {
  const { act } = useAction()
  const { laterOnTop } = usePageTimers()
  const accounts = useRememberedAccounts()
  const lock = useAccountUnlock()
  const chosen = ref('')

  /** The accounts that still open without a password. Of the signed-in one, the session knows more than the remembered entry. */
  const cards = computed(() =>
    accounts.cards.value
      .filter(card => !card.needsSignIn)
      .map(card => {
        const isCurrent = card.account === currentAccountPhone()
        return { ...card, isCurrent, user: isCurrent ? getCurrentUser() : card.entry }
      }),
  )

  onPageShow(() => {
    if (ensureLogin()) chosen.value = currentAccountPhone()
  })

  async function pick(card: AccountCard): Promise<void> {
    await act(async () => {
      // Marked before the lock is asked, so the choice shows while the person unlocks.
      chosen.value = card.account
      if (card.account === currentAccountPhone()) return goBack({ atFirstPage: () => switchTab(MINE_TAB) })
      if (await enter(card)) {
        showToast(t('settings.switchAccountSuccess'), { icon: 'success' })
        laterOnTop(() => void switchTab('/pages/index/index'), 300)
      } else chosen.value = currentAccountPhone()
    })
  }

  async function enter({ account }: AccountCard): Promise<boolean> {
    try {
      const result = await lock.unlock(account)
      // Thrown, not returned, so that the catch below tells it through the same dialog as a switch
      // that failed.
      if (result === 'sign-in') throw makeNeedReauthError()
      if (result === 'refused') return false
      await whileLoading(t('login.accountHistorySilentLogin'), () => switchToRememberedAccount(account))
      return true
    } catch (error) {
      // Awaited, so the dialog has closed before `pick` moves the mark back.
      await explain(account, error)
      return false
    } finally {
      // Runs after `explain`, so an account forgotten there is gone from the list that is read
      // here.
      accounts.read()
    }
  }

  /** Only what the server has refused needs a fresh sign-in. */
  async function explain(account: string, error: unknown): Promise<void> {
    // With any other code the entry stays remembered and can be tried again.
    const isRefused = ['NEED_REAUTH', 'ACCOUNT_DELETED'].includes(errorCodeOf(error))
    if (isRefused) forgetRememberedAccount(account)
    await showDialog({
      title: t('settings.switchAccountTitle'),
      text: (error instanceof Error && error.message) || t('settings.switchAccountExpired'),
      confirmText: t('common.confirm'),
      noCancel: true,
    })
    // The sign-in page opens only after the dialog has been answered.
    if (isRefused) signInWithOther()
  }

  function signInWithOther(): void {
    prepareSignInWithOtherAccount()
    void pushPage(pageUrl('/subPkg/login/login', { redirect: '/pages/mine/mine' }))
  }

  return { cards, chosen, pick, signInWithOther, lock }
}
