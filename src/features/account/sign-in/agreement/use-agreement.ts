import { ref } from 'vue'
import { t } from '@/locale/lookup'
import { showDialog } from '@/phone/layers/feedback'
import { storage } from '@/phone/storage/storage'

const CONSENT_KEY = 'app_privacy_consent_v20260724'

/** Keeps when the terms were last agreed to. */
function recordPrivacyConsent(): void {
  storage.set(CONSENT_KEY, String(Date.now()))
}

/** The terms that a person agrees to before anything is sent. Asked anew at each visit. */
export function useAgreement() {
  const agreed = ref(false)

  function toggle(): void {
    agreed.value = !agreed.value
    if (agreed.value) recordPrivacyConsent()
  }

  /** True when the person has agreed, by now if not before. */
  async function ensureAgreed(): Promise<boolean> {
    agreed.value ||= await showDialog({
      title: t('login.legalAgreeConfirmTitle'),
      text: t('login.legalAgreeConfirmContent'),
      confirmText: t('login.legalAgreeConfirmOk'),
      cancelText: t('login.legalAgreeConfirmCancel'),
    })
    if (agreed.value) recordPrivacyConsent()
    return agreed.value
  }

  return { agreed, toggle, ensureAgreed }
}
