/** From one remembered account to another without a password. */
import { errorCodeOf } from '@/api/api-error'
import { unscrambleStoredValue } from '@/api/secret-text'
import { fetchUserOf, tradeRefreshToken, type FailedTrade } from '@/api/token-trade'
import { clearRefreshToken, isAccessTokenExpiring, isJwt } from '@/api/tokens'
import { localText } from '@/locale/lookup'
import type { TokenAnswer } from '@/model/sign-in/answers'
import { rememberCurrentAccount } from '../logout'
import { wipeLocalAccountLoginArtifacts } from './account-traces'
import {
  decodeRememberedToken,
  findRememberedAccount,
  isRememberedSessionExpired,
  markAccountRememberedAfterLogout,
  rememberAccountSession,
  type RememberedAccount,
} from './remembered-accounts'
import { pickCsFlags } from '../roles'
import { clearLocalSession, getCurrentUser, isLoggedIn, setSession } from '../session-store'
import { toSessionUser } from '../user'

/** "NEED_REAUTH": the server wants a fresh sign-in. "ACCOUNT_DELETED": there is no such account any more. */
class AccountSwitchError extends Error {
  constructor(
    readonly code: 'NEED_REAUTH' | 'ACCOUNT_DELETED',
    message: string,
  ) {
    super(message)
    this.name = 'AccountSwitchError'
  }
}

export function makeNeedReauthError(): AccountSwitchError {
  const text = localText([
    '请使用面容/指纹验证后，再输入密码或本机号登录',
    'Please sign in again with your password or your phone number',
  ])
  return new AccountSwitchError('NEED_REAUTH', text)
}

export function currentAccountPhone(): string {
  return (getCurrentUser()?.phone ?? '').trim()
}

/**
 * Rejects with an `AccountSwitchError`, or with the failure of a request that got no answer. The current session is
 * only left once the other account's is sure, so a failed switch changes nothing.
 */
export async function switchToRememberedAccount(
  account: string,
  { skipIfCurrent = true } = {},
): Promise<{ switched: boolean; alreadyCurrent: boolean }> {
  const phone = account.trim()
  if (skipIfCurrent && phone && phone === currentAccountPhone() && isLoggedIn())
    return { switched: false, alreadyCurrent: true }
  const entry = findRememberedAccount(phone)
  if (!entry) throw new Error(localText(['账号不存在', 'There is no such account']))
  if (entry.rememberedAfterLogout) throw makeNeedReauthError()
  if (isRememberedSessionExpired(entry)) throw refuse(entry)

  const tokens = await liveTokensOf(entry)
  const answer = await fetchUserOf(tokens.token)
  if ('error' in answer) throw explain(entry, answer)
  const user = toSessionUser(answer.user)
  if (!user) throw refuse(entry)

  rememberCurrentAccount()
  clearLocalSession()
  clearRefreshToken()
  // The session takes the entry along when the account has another number by now.
  remember(entry, tokens, user)
  setSession({ ...tokens, user })
  return { switched: true, alreadyCurrent: false }
}

type LiveTokens = TokenAnswer & { token: string }

/** The remembered tokens, renewed when the access token has run out. Renewed ones are remembered at once: the old are void. */
async function liveTokensOf(entry: RememberedAccount): Promise<LiveTokens> {
  const token = decodeRememberedToken(entry)
  const refreshToken = unscrambleStoredValue(entry.refreshTokenEnc)
  if (isJwt(token) && !isAccessTokenExpiring(token))
    return { token, refreshToken, refreshExpiresAt: entry.refreshExpiresAt }
  if (!refreshToken) throw refuse(entry)
  const result = await tradeRefreshToken(refreshToken)
  if ('error' in result) throw explain(entry, result)
  const tokens = { refreshToken, refreshExpiresAt: entry.refreshExpiresAt, ...result.tokens } as LiveTokens
  remember(entry, tokens)
  return tokens
}

function remember(entry: RememberedAccount, tokens: LiveTokens, user = toSessionUser(undefined)): void {
  rememberAccountSession({
    account: entry.account,
    ...(user && { uid: user.uid, nickName: user.nickName, role: user.role, ...pickCsFlags(user) }),
    ...tokens,
  })
}

function refuse(entry: RememberedAccount): AccountSwitchError {
  markAccountRememberedAfterLogout(entry)
  return makeNeedReauthError()
}

function explain(entry: RememberedAccount, { error, isRefusal }: FailedTrade): Error {
  if (errorCodeOf(error) === 'ACCOUNT_DELETED') {
    wipeLocalAccountLoginArtifacts(entry.account)
    return new AccountSwitchError('ACCOUNT_DELETED', error.message)
  }
  return isRefusal ? refuse(entry) : error
}
