/** What people agree to before passports are handled, and the full notice behind it. */
import type { MessageKey } from '@/locale/lookup'

export type MdacConsentKind =
  'module' | 'platform' | 'prefillShare' | 'prefillAccept' | 'inviteSend' | 'inviteFill' | 'webview'

interface Passage {
  title: MessageKey
  lines: readonly MessageKey[]
}

export const CONSENT_COPY: Readonly<Record<MdacConsentKind, Passage>> = {
  module: {
    title: 'mdacConsent.module.title',
    lines: [
      'mdacConsent.module.notOfficial',
      'mdacConsent.module.whereKept',
      'mdacConsent.module.photos',
      'mdacConsent.module.responsibility',
    ],
  },
  platform: {
    title: 'mdacConsent.platform.title',
    lines: ['mdacConsent.platform.authorise', 'mdacConsent.platform.result', 'mdacConsent.platform.access'],
  },
  prefillShare: {
    title: 'mdacConsent.prefillShare.title',
    lines: ['mdacConsent.prefillShare.validity', 'mdacConsent.prefillShare.entitled'],
  },
  prefillAccept: {
    title: 'mdacConsent.prefillAccept.title',
    lines: ['mdacConsent.prefillAccept.joinsYours', 'mdacConsent.prefillAccept.check'],
  },
  inviteSend: {
    title: 'mdacConsent.inviteSend.title',
    lines: ['mdacConsent.inviteSend.whatFriendsDo', 'mdacConsent.inviteSend.whomToInvite'],
  },
  inviteFill: {
    title: 'mdacConsent.inviteFill.title',
    lines: ['mdacConsent.inviteFill.whereItGoes', 'mdacConsent.inviteFill.entitled'],
  },
  webview: {
    title: 'mdacConsent.webview.title',
    lines: ['mdacConsent.webview.prefillOnly', 'mdacConsent.webview.whenRegistered'],
  },
}

export const NOTICE_SECTIONS: readonly Passage[] = [
  {
    title: 'mdacConsent.notice.service.title',
    lines: ['mdacConsent.notice.service.purpose', 'mdacConsent.notice.service.notOfficial'],
  },
  {
    title: 'mdacConsent.notice.yourDetails.title',
    lines: [
      'mdacConsent.notice.yourDetails.trueAndComplete',
      'mdacConsent.notice.yourDetails.recognition',
      'mdacConsent.notice.yourDetails.stayHints',
    ],
  },
  {
    title: 'mdacConsent.notice.submitting.title',
    lines: ['mdacConsent.notice.submitting.byYouAlone', 'mdacConsent.notice.submitting.browsers'],
  },
  {
    title: 'mdacConsent.notice.personalData.title',
    lines: [
      'mdacConsent.notice.personalData.whatIsCollected',
      'mdacConsent.notice.personalData.whereKept',
      'mdacConsent.notice.personalData.photos',
      'mdacConsent.notice.personalData.staff',
    ],
  },
  {
    title: 'mdacConsent.notice.friends.title',
    lines: [
      'mdacConsent.notice.friends.invitations',
      'mdacConsent.notice.friends.filledForms',
      'mdacConsent.notice.friends.consent',
    ],
  },
  { title: 'mdacConsent.notice.minors.title', lines: ['mdacConsent.notice.minors.guardians'] },
  {
    title: 'mdacConsent.notice.disclaimer.title',
    lines: ['mdacConsent.notice.disclaimer.noAdvice', 'mdacConsent.notice.disclaimer.liability'],
  },
]
