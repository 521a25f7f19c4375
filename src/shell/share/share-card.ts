/** Sharing with the chat app: cards that open the app, and links to the web site. */
import { toRecord, toText } from '@/base/fields'
import { MINI_PROGRAM_ID_SETTING } from '@/base/settings'
import { t } from '@/locale/lookup'
import type { InstitutionRecord } from '@/model/institution/institution'
import { copyToClipboard } from '@/phone/device/device'
import { shareCard, shareServices, type ShareCard, type ShareService } from '@/phone/device/share'
import { showActionSheet, showDialog, showToast, whileLoading } from '@/phone/layers/feedback'
import {
  buildAffiliateRefSharePath,
  buildHubSharePath,
  buildInstitutionSharePath,
  buildShareWebUrl,
  getWxMiniProgramEnvType,
  normalizeMiniProgramPath,
  type ShareTarget,
} from './share-links'
import { DEFAULT_SHARE_THUMB, prepareInstitutionShareThumb, prepareShareThumb } from './share-thumb'

export interface ShareOutcome {
  ok: boolean
  cancelled?: true
  /** What went wrong. */
  err?: string
  /** The link that was offered in place of the card. */
  href?: string
  copied?: true
}

const CANCELLED: ShareOutcome = { ok: false, cancelled: true }

/** True when the person has changed their mind; nothing needs to be said then. */
export function isShareCancelled(error: unknown): boolean {
  return /cancel|取消/i.test(toText(toRecord(error).message))
}

/** What a failure tells people: without "share:fail", which is for programs. */
export function shareFailureText(error: unknown): string {
  return toText(toRecord(error).message).replace(/^\w+:fail\s*/, '')
}

// --- the share menu ----------------------------------------------------------------------------------------------------

interface ShareRequest {
  card: ShareTarget
  title?: string
  summary?: string
  /** The source of its picture. */
  thumb?: string | Promise<string>
  /** A school brings its own pictures along, in case that there is no `thumb`. */
  inst?: InstitutionRecord
  institutionImages?: readonly unknown[]
}

const TO_CHAT = 0
const TO_ALL_FRIENDS = 2

/** Asks how to share something, and does it. Never rejects. */
export async function openShareActionSheet({
  card,
  title,
  summary = t('common.openToSeeMore'),
  thumb,
  inst,
  institutionImages,
}: ShareRequest): Promise<ShareOutcome> {
  const choice = await showActionSheet([
    t('affiliatePromo.shareToFriend'),
    t('common.shareTheWebLink'),
    t('common.shareToMoments'),
  ]).catch(() => null)
  if (choice === null) return CANCELLED
  const imageUrl = await whileLoading(t('common.preparingToShare'), async () =>
    inst ? prepareInstitutionShareThumb(inst, institutionImages, await thumb) : prepareShareThumb(await thumb),
  )
  if (choice !== TO_CHAT) {
    return shareWxWebPage({ card, title, summary, imageUrl, scene: choice === TO_ALL_FRIENDS ? 'timeline' : 'chat' })
  }
  const webUrl = buildShareWebUrl(card)
  return shareWxMiniProgramCard({ title, summary, imageUrl, webUrl, path: pathOf(card) }).catch(error =>
    isShareCancelled(error) ? CANCELLED : showShareFailureDialog(webUrl, error),
  )
}

function pathOf({ kind, id, sub, code }: ShareTarget): string {
  if (kind === 'inst' && id) return buildInstitutionSharePath(id)
  if (kind === 'hub' && id) return buildHubSharePath(id, sub)
  return kind === 'ref' && code ? buildAffiliateRefSharePath(code) : ''
}

// --- cards -------------------------------------------------------------------------------------------------------------

interface CardText {
  title?: string
  summary?: string
  /** A path of `prepareShareThumb`. */
  imageUrl?: string
}

/** Sends a card that opens the app at `path`. Rejects when it was not sent; see `isShareCancelled`. */
export async function shareWxMiniProgramCard({
  path = '',
  webUrl = buildShareWebUrl({}),
  type = getWxMiniProgramEnvType(),
  ...text
}: CardText & { path?: string; webUrl?: string; type?: number }): Promise<ShareOutcome> {
  const service = await getWeixinShareService()
  const miniProgram = { id: MINI_PROGRAM_ID_SETTING, path: normalizeMiniProgramPath(path), type }
  await send({ ...cardOf(text), to: 'chat', link: webUrl, miniProgram }, [shareCard, service.send])
  return { ok: true }
}

/** Sends a link to the web site. Never rejects: what can't be sent can be copied. */
async function shareWxWebPage({
  card,
  scene = 'chat',
  ...text
}: CardText & { card: ShareTarget; scene?: ShareCard['to'] }): Promise<ShareOutcome> {
  const link = buildShareWebUrl(card)
  try {
    await send({ ...cardOf(text), to: scene, link }, [shareCard])
    return { ok: true }
  } catch (error) {
    return isShareCancelled(error) ? CANCELLED : showShareFailureDialog(link, error)
  }
}

function cardOf({ title, summary, imageUrl }: CardText): Pick<ShareCard, 'title' | 'summary' | 'image'> {
  const name = title?.trim() || 'Tarnwell'
  return { title: name, summary: summary?.trim() || name, image: imageUrl || DEFAULT_SHARE_THUMB }
}

/** Tries each of these ways, and then each again with the app's own picture, in case the card's picture was refused. */
async function send(card: ShareCard, ways: readonly ((card: ShareCard) => Promise<void>)[]): Promise<void> {
  let failure: unknown
  for (const image of new Set([card.image, DEFAULT_SHARE_THUMB])) {
    for (const way of ways) {
      try {
        return await way({ ...card, image })
      } catch (error) {
        if (isShareCancelled(error)) throw error
        failure = error
      }
    }
  }
  throw failure
}

/** The chat app's own service, which also opens its mini-programs. */
export async function getWeixinShareService(): Promise<ShareService> {
  const service = shareServices().find(({ id }) => id === 'weixin')
  if (service) return service
  throw new Error(t('common.wechatNotFound'))
}

export async function showShareFailureDialog(href: string, error: unknown): Promise<ShareOutcome> {
  const err = shareFailureText(error) || t('common.wechatDidNotOpen')
  const advice = t('common.shareFailedHint')
  const wantsCopy = await showDialog({
    title: t('common.couldNotShareWithWechat'),
    text: `${err}\n\n${advice}`,
    confirmText: t('common.copyLink'),
    cancelText: t('common.gotIt'),
  })
  if (!wantsCopy) return { ok: false, href, err }
  try {
    await copyToClipboard(href)
  } catch {
    showToast(t('common.operationFailed'))
    return { ok: false, href, err }
  }
  showToast(t('affiliatePromo.linkCopied'))
  return { ok: false, href, copied: true, err }
}
