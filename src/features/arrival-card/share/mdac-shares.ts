/** The cards by which the arrival card is shared. Their texts are Chinese in both languages, like the chats they go to. */
import { toText } from '@/base/fields'
import { writeLogLine } from '@/base/log'
import { MINI_PROGRAM_ID_SETTING } from '@/base/settings'
import { createInvite } from '@/model/arrival-card/calls'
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
    title: '邀请填写入境卡（MDAC）·7日内可连填多人',
    path: buildSharePath({ t: 'mdac', new: 1, ...(inviteToken ? { inviteToken } : { inviteFrom: uid }) }),
    desc: '链接 7 日内有效，可连续填写多位家人；完成后出现在邀请人的入境信息列表',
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
  title: '帮我用 App 提交马来西亚入境卡（MDAC）',
  path: buildSharePath({ t: 'mdacProfiles' }),
  desc: '资料已在云端；请用 App 打开「入境信息」后提交官网登记',
})

export const mdacFeatureSharePayload = (): MdacSharePayload => ({
  title: '全家入境资料一站管理（马来西亚 MDAC）',
  path: buildSharePath({ t: 'mdacProfiles' }),
  desc: '入境卡多人管理，新增时可护照识别速填',
})

export const mdacFormSharePayload = (): MdacSharePayload => ({
  title: '马来西亚 MDAC 入境卡 · 在线填写',
  path: buildSharePath({ t: 'mdac', new: 1 }),
  desc: '护照识别速填 · 全家入境资料一站管理',
})

/** Never rejects. */
export async function shareMdacToWechat({ desc, imageUrl, ...card }: MdacSharePayload): Promise<ShareOutcome> {
  try {
    return await whileLoading('正在准备分享…', () =>
      shareWxMiniProgramCard({ ...card, summary: desc, imageUrl: imageUrl || MDAC_SHARE_THUMB }),
    )
  } catch (error) {
    if (isShareCancelled(error)) return { ok: false, cancelled: true }
    return showWechatShareFallback(card.path, shareFailureText(error) || '分享失败')
  }
}

async function showWechatShareFallback(path: string, reason: string): Promise<ShareOutcome> {
  const wantsMiniProgram = await showDialog({
    title: '未能打开微信分享',
    text: `${reason}\n\n请确认安装包已开启微信分享，且开放平台已关联小程序。\n也可改用「打开小程序」自行转发。`,
    confirmText: '打开小程序',
    cancelText: '知道了',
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
    if (!isShareCancelled(error))
      showToast(shareFailureText(error) || '无法打开小程序，请确认已安装微信且开放平台已关联')
    return { ok: false }
  }
}
