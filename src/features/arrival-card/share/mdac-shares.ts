/** The cards by which the arrival card is shared. */
import { toText } from '@/base/fields'
import { writeLogLine } from '@/base/log'
import { MINI_PROGRAM_ID_SETTING } from '@/base/settings'
import { t } from '@/locale/lookup'
import { createInvite } from '@/model/arrival-card/calls'
import { MDAC_SHARE_CARDS } from '@/model/arrival-card/share-cards'
import { showDialog, showToast, whileLoading } from '@/phone/layers/feedback'
import { send } from '@/session/auth-request'
import { getCurrentUser } from '@/session/session-store'
import {
  getWeixinShareService,
  isShareCancelled,
  shareFailureText,
  shareWxMiniProgramCard,
  type ShareOutcome,
} from '@/shell/share/share-card'
import {
  buildSharePath,
  buildShareWebUrl,
  getWxMiniProgramEnvType,
  normalizeMiniProgramPath,
} from '@/shell/share/share-links'

export const MDAC_SHARE_THUMB = '/static/share/mdac-invite-thumb.jpg'

export interface MdacSharePayload {
  title: string
  path: string
  desc: string
  /** Opened where the mini-program can't be; by default the app's own web page. */
  webUrl?: string
  imageUrl?: string
}

/** Never rejects: without a token the card opens a plain form. */
export async function createMdacInviteShare(): Promise<MdacSharePayload> {
  const uid = getCurrentUser()?.uid
  const inviteToken = uid ? await requestInviteToken() : ''
  return {
    ...MDAC_SHARE_CARDS.invitation,
    path: buildSharePath({ t: 'mdac', new: 1, ...(inviteToken ? { inviteToken } : { inviteFrom: uid }) }),
    webUrl: buildShareWebUrl({ kind: 'mdac', token: inviteToken }),
  }
}

async function requestInviteToken(): Promise<string> {
  try {
    return toText((await send(createInvite)).token)
  } catch (error) {
    writeLogLine('warn', 'mdac-invite', 'create invite failed', (error as Error).message)
    return ''
  }
}

export const mdacHelpSubmitSharePayload = (): MdacSharePayload => ({
  ...MDAC_SHARE_CARDS.helpToSubmit,
  path: buildSharePath({ t: 'mdacProfiles' }),
})

export const mdacFeatureSharePayload = (): MdacSharePayload => ({
  ...MDAC_SHARE_CARDS.travelers,
  path: buildSharePath({ t: 'mdacProfiles' }),
})

export const mdacFormSharePayload = (): MdacSharePayload => ({
  ...MDAC_SHARE_CARDS.blankForm,
  path: buildSharePath({ t: 'mdac', new: 1 }),
})

/** Never rejects. */
export async function shareMdacToWechat({ desc, imageUrl, ...card }: MdacSharePayload): Promise<ShareOutcome> {
  try {
    return await whileLoading(t('common.preparingToShare'), () =>
      shareWxMiniProgramCard({ ...card, summary: desc, imageUrl: imageUrl || MDAC_SHARE_THUMB }),
    )
  } catch (error) {
    if (isShareCancelled(error)) return { ok: false, cancelled: true }
    return showWechatShareFallback(card.path, shareFailureText(error) || t('arrivalForm.shareFailed'))
  }
}

async function showWechatShareFallback(path: string, reason: string): Promise<ShareOutcome> {
  const wantsMiniProgram = await showDialog({
    title: t('common.couldNotShareWithWechat'),
    text: t('arrivalForm.shareByMiniProgram', { reason }),
    confirmText: t('arrivalForm.openMiniProgram'),
    cancelText: t('common.gotIt'),
  })
  if (!wantsMiniProgram) return { ok: false, err: reason }
  try {
    const target = {
      id: MINI_PROGRAM_ID_SETTING,
      path: normalizeMiniProgramPath(path),
      type: getWxMiniProgramEnvType(),
    }
    await (await getWeixinShareService()).launchMiniProgram(target)
    return { ok: true }
  } catch (error) {
    if (!isShareCancelled(error)) showToast(shareFailureText(error) || t('arrivalForm.miniProgramDidNotOpen'))
    return { ok: false }
  }
}
