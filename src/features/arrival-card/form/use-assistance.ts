/** Handing the card to the platform, whose staff fill in the official form. */
import { flushPushLocalMdacTravelersToCloud } from '@/records/arrival-card/cloud-sync'
import { authApiRequest } from '@/session/auth-request'
import { requireLogin } from '@/session/login-redirect'
import { showDialog, whileLoading } from '@/phone/layers/feedback'
import { useAction } from '@/ui/use-action'
import type { MdacConsentKind } from '../consent/consent-copy'
import { bi } from './field-texts'
import type { OpenForm } from './use-open-form'

export function useAssistance(open: OpenForm, promptMdacConsent: (kind: MdacConsentKind) => Promise<boolean>) {
  const { act, busy: platformSubmitting } = useAction()

  async function send(): Promise<void> {
    open.save({ forceProfile: true })
    const form = { ...open.form }
    const data = { form, profileKey: open.activeProfileId.value, label: form.nameZh || form.name }
    await whileLoading(bi('提交中…', 'Submitting…'), async () => {
      await flushPushLocalMdacTravelersToCloud(open.owner.value)
      await authApiRequest<unknown>({ path: '/user/mdac/admin-submit', method: 'POST', data })
    })
    await showDialog({
      title: bi('已提交协助填写', 'Submitted for assisted fill'),
      text: bi(
        '平台将在 24 小时内协助您在官网填写，完成后会在「消息」中通知您。',
        'Our staff will fill in the official form within 24 hours. You will find the result in your messages.',
      ),
      confirmText: bi('知道了', 'OK'),
      noCancel: true,
    })
  }

  async function onPlatformFill(): Promise<void> {
    if (!requireLogin()) return
    const sendThis = open.whileSameTraveler(send)
    const failure = { failed: bi('提交失败', 'Submit failed'), toast: { duration: 2800 } }
    if (await promptMdacConsent('platform')) await act(async () => sendThis(), failure)
  }

  return { platformSubmitting, onPlatformFill }
}
