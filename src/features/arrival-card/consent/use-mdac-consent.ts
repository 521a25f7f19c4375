import { reactive } from 'vue'
import { pushPage } from '@/phone/pages'
import { storage } from '@/phone/storage/storage'
import type { MdacConsentKind } from './consent-copy'

/** Consents belong to the phone: they outlast a change of account. */
const keyOf = (kind: MdacConsentKind) => `mdac_consent_v1_${kind}`

const hasMdacConsent = (kind: MdacConsentKind): boolean => storage.get(keyOf(kind)) === '1'

/**
 * Asks for each kind of consent once.
 *
 *     const { consentSheet, promptMdacConsent } = useMdacConsent(() => switchTab('/pages/mine/mine'))
 *     if (await promptMdacConsent('inviteSend')) invite()
 *
 *     <MdacConsentSheet v-bind="consentSheet" />
 *
 * `leave` runs when "module" is declined.
 */
export function useMdacConsent(leave?: () => unknown) {
  let waiting: ((hasAgreed: boolean) => void) | undefined

  const consentSheet = reactive({
    visible: false,
    kind: 'module' as MdacConsentKind,
    onAgree(kind: MdacConsentKind) {
      storage.set(keyOf(kind), '1')
      answer(true)
    },
    onCancel(kind: MdacConsentKind) {
      answer(false)
      if (kind === 'module') leave?.()
    },
    onOpenNotice: () => void pushPage('/subPkg/mdac-service-notice/mdac-service-notice'),
  })

  function answer(hasAgreed: boolean): void {
    consentSheet.visible = false
    waiting?.(hasAgreed)
    waiting = undefined
  }

  /** A question that still waits is answered with no. */
  async function promptMdacConsent(kind: MdacConsentKind): Promise<boolean> {
    if (hasMdacConsent(kind)) return true
    answer(false)
    Object.assign(consentSheet, { visible: true, kind })
    return new Promise(resolve => (waiting = resolve))
  }

  return { consentSheet, promptMdacConsent }
}
