import { errorCodeOf } from '@/api/api-error'
import { t } from '@/locale/lookup'
import type { PhoneNumber } from '@/model/sign-in/calls'
import { showToast, whileLoading } from '@/phone/layers/feedback'
import { usePageTimers } from '@/phone/pages'
import { switchToRememberedAccount } from '@/session/accounts/switch-account'
import { useAccountUnlock } from '../remembered/use-account-unlock'
import type { AccountCard, useRememberedAccounts } from '../remembered/use-remembered-accounts'
import { welcome } from './finish-login'

interface RememberedSignInOptions {
  accounts: ReturnType<typeof useRememberedAccounts>
  act: (work: () => Promise<unknown>) => Promise<boolean>
  leave: () => Promise<boolean>
  /** For an account that needs a fresh sign-in. */
  openForm: (number: PhoneNumber) => void
}

/** One tap into an account that this phone remembers, after its lock. */
export function useRememberedSignIn({ accounts, act, leave, openForm }: RememberedSignInOptions) {
  const lock = useAccountUnlock()
  const { later } = usePageTimers()
  let stopWaiting = () => {}

  async function enter(card: AccountCard): Promise<void> {
    stopWaiting()
    const result = await lock.unlock(card.account)
    accounts.read()
    if (result === 'sign-in') openForm(card.number)
    if (result !== 'open') return
    await act(async () => {
      try {
        const text = t('login.accountHistorySilentLogin')
        await whileLoading(text, () => switchToRememberedAccount(card.account))
      } catch (error) {
        return explain(card, error)
      }
      if (await leave()) welcome()
    })
  }

  function explain({ number }: AccountCard, error: unknown): void {
    accounts.read()
    const code = errorCodeOf(error)
    const message = error instanceof Error && error.message
    const text = code === 'ACCOUNT_DELETED' ? t('accountDeletion.deletedTitle') : message
    showToast(text || t('login.accountHistoryExpired'), { duration: 2200 })
    // Without network the account is as good as before: what went wrong can be read to its end first.
    if (code !== 'ACCOUNT_DELETED') stopWaiting = later(() => openForm(number), code === 'NEED_REAUTH' ? 400 : 2200)
  }

  return { enter, ...lock }
}
