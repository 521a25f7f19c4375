/**
 * Sharing with the chat app. A browser can't hand it a card, so a prompt shows the card as others would see it, and
 * offers the browser's own sharing of links where there is one. A cancel is known by the "cancel" in its text.
 */
import { PhoneFailure } from '../failure'
import { askOnPhone, openPrompt, type PromptChoice } from '../stand-ins/prompt'
import SharePrompt from '../stand-ins/SharePrompt.vue'
import { say } from '../stand-ins/texts'
import { withPrompt } from './app-state'

interface MiniProgramTarget {
  id: string
  path: string
  /** 0 released, 1 test, 2 preview. */
  type: number
}

export interface ShareCard {
  /** One chat, or the timeline that all friends see. */
  to: 'chat' | 'timeline'
  title: string
  summary: string
  /** An address or a path. */
  image: string
  /** The web page that the card opens; for a mini-program the one that stands in for it. */
  link: string
  /** Makes it a mini-program card, which only a chat takes. */
  miniProgram?: MiniProgramTarget
}

/** Resolves when the card was sent. */
export async function shareCard(card: ShareCard): Promise<void> {
  const choices: PromptChoice[] = [{ value: 'send', label: say('send') }]
  if ('share' in navigator) choices.push({ value: 'send-for-real', label: say('sendForReal') })
  const answer = await openPrompt<string>(SharePrompt, { card, choices }).answer
  if (answer === undefined) throw new PhoneFailure('share:fail cancel', -2)
  if (answer === 'fault') throw new PhoneFailure('share:fail 微信未响应', -3)
  if (answer === 'send-for-real') await shareLink(card)
}

async function shareLink({ title, summary, link }: ShareCard): Promise<void> {
  try {
    await withPrompt(() => navigator.share({ title, text: summary, url: link }))
  } catch (error) {
    const cancelled = error instanceof DOMException && error.name === 'AbortError'
    throw new PhoneFailure(cancelled ? 'share:fail cancel' : `share:fail ${String(error)}`)
  }
}

/** The chat app's own service: a second way to send a card, and the way into its mini-programs. */
export interface ShareService {
  readonly id: 'weixin'
  send(card: ShareCard): Promise<void>
  launchMiniProgram(target: MiniProgramTarget): Promise<void>
}

export function shareServices(): readonly ShareService[] {
  return [{ id: 'weixin', send: shareCard, launchMiniProgram }]
}

async function launchMiniProgram({ id, path }: MiniProgramTarget): Promise<void> {
  const answer = await askOnPhone({
    title: say('launchTitle'),
    text: `${id}\n${path}`,
    choices: [{ value: 'open', label: say('launch') }],
    faults: [{ value: 'fault', label: say('sendFault') }],
  }).answer
  if (answer !== 'open')
    throw new PhoneFailure(answer ? 'launchMiniProgram:fail 微信未响应' : 'launchMiniProgram:fail cancel')
}
