/** Handing the card to the platform, whose staff fill in the official form. */
import { t } from '@/locale/lookup'
import { requestAssistance } from '@/model/arrival-card/calls'
import { flushPushLocalMdacTravelersToCloud } from '@/records/arrival-card/cloud-sync'
import { send } from '@/session/auth-request'
import { requireLogin } from '@/session/login-redirect'
import { showDialog, whileLoading } from '@/phone/layers/feedback'
import { useAction } from '@/ui/use-action'
import type { MdacConsentKind } from '../consent/consent-copy'
import type { OpenForm } from './use-open-form'

export function useAssistance(open: OpenForm, promptMdacConsent: (kind: MdacConsentKind) => Promise<boolean>) {
  const { act, busy: platformSubmitting } = useAction()

  async function handOver(): Promise<void> {
    open.save({ forceProfile: true })
    const form = { ...open.form }
    const card = { form, profileKey: open.activeProfileId.value, label: form.nameZh || form.name }
    await whileLoading(t('common.submitting'), async () => {
      await flushPushLocalMdacTravelersToCloud(open.owner.value)
      await send(requestAssistance, card)
    })
    await showDialog({
      title: t('arrivalForm.assistanceAsked'),
      text: t('arrivalForm.assistanceAskedText'),
      confirmText: t('arrivalForm.ok'),
      noCancel: true,
    })
  }

  async function onPlatformFill(): Promise<void> {
    if (!requireLogin()) return
    const handOverThis = open.whileSameTraveler(handOver)
    const failure = { failed: t('common.submitFailed'), toast: { duration: 2800 } }
    if (await promptMdacConsent('platform')) await act(async () => handOverThis(), failure)
  }

  return { platformSubmitting, onPlatformFill }
}
