import { computed, ref, shallowRef, watch } from 'vue'
import { fetchQrPicture } from '@/api/qr-picture'
import { t } from '@/locale/lookup'
import {
  acceptCoView,
  drawSpouseInviteQr,
  redeemSpouseInvite,
  rejectCoView,
  unbindFromSpouse,
} from '@/model/learners/calls'
import {
  INVITE_CODE_LENGTH,
  INVITE_RENEWABLE_SECONDS,
  type CoViewRequest,
  type SpouseStatus,
} from '@/model/learners/learner-answers'
import { showToast, type ToastOptions } from '@/phone/layers/feedback'
import { usePageTimers } from '@/phone/pages'
import { send } from '@/session/auth-request'
import { useAction } from '@/ui/use-action'
import { useLoader } from '@/ui/use-loader'
import { createSpouseInvite, fetchSpouseStatus, sendForBinding } from './spouse-calls'

const POLL_MS = 20_000

const UNBOUND: SpouseStatus = {
  hasAdultProfile: false,
  bound: false,
  spouse: null,
  activeInvite: null,
  pendingCoViewRequests: [],
}

interface Host {
  hasProfile: () => boolean
  hasAdultProfile: () => boolean
  onStatus: (status: SpouseStatus) => void
  /** Children have come or gone with a binding. */
  onChanged: () => void
}

export function useSpouseBinding({ hasProfile, hasAdultProfile, onStatus, onChanged }: Host) {
  const { every } = usePageTimers()
  const { act } = useAction()

  const loader = useLoader(fetchSpouseStatus, { onLoaded })
  const status = computed(() => loader.data.value ?? UNBOUND)
  const isVisible = computed(() => hasAdultProfile() || status.value.hasAdultProfile)
  const loading = ref(false)

  function onLoaded(loaded: SpouseStatus): void {
    onStatus(loaded)
    void loadInviteQr()
  }

  async function load(): Promise<void> {
    loading.value = true
    await loader.load()
    loading.value = false
  }

  /** The other side may have bound or unbound meanwhile. */
  async function poll(): Promise<void> {
    const wasBound = status.value.bound
    if (hasProfile() && (await loader.refresh()) && status.value.bound !== wasBound) onChanged()
  }

  // Another parent may ask to see a child of an account that has only that child.
  watch([hasProfile, hasAdultProfile], ([has]) => has && load(), { immediate: true })
  every(() => void poll(), POLL_MS)

  // --- the own code --------------------------------------------------------------------------------------------------

  const countdownSec = ref(0)
  const activeInvite = computed(() => (countdownSec.value > 0 ? status.value.activeInvite : null))
  const canRegenInviteNow = computed(() => countdownSec.value <= INVITE_RENEWABLE_SECONDS)
  const qr = shallowRef({ code: '', dataUrl: '' })

  watch(
    () => status.value.activeInvite?.expiresAt ?? 0,
    (expiresAt, _, onCleanup) => {
      const tick = () => (countdownSec.value = Math.max(0, Math.floor((expiresAt - Date.now()) / 1000)))
      if (!tick()) return
      const stop = every(() => tick() || stop(), 1000)
      onCleanup(stop)
    },
  )

  async function loadInviteQr(): Promise<void> {
    const code = status.value.activeInvite?.code
    if (!code || qr.value.code === code) return
    // Without the picture the code can still be typed.
    const dataUrl = await fetchQrPicture(drawSpouseInviteQr, { code })
    if (dataUrl) qr.value = { code, dataUrl }
  }

  async function invite(): Promise<void> {
    if (!canRegenInviteNow.value) return showToast(t('spouse.inviteRegenHint'))
    await act(async () => {
      const created = await createSpouseInvite()
      loader.cancel()
      loader.data.value = { ...status.value, activeInvite: created }
      await loadInviteQr()
      showToast(t('spouse.inviteGenerated'))
    })
  }

  // --- binding and unbinding -----------------------------------------------------------------------------------------

  function changeBinding(change: () => Promise<unknown>, done: string, toast?: ToastOptions): Promise<boolean> {
    return act(async () => {
      await change()
      showToast(done, toast)
      await load()
      onChanged()
    })
  }

  /** `onAccepted` runs as soon as the server has taken the code. */
  async function redeemByCode(text: string, onAccepted?: () => void): Promise<boolean> {
    const code = text.trim().toUpperCase()
    if (code.length !== INVITE_CODE_LENGTH) {
      showToast(t('spouse.enterSixCode'))
      return false
    }
    const redeem = () => sendForBinding(redeemSpouseInvite, { code }).then(onAccepted)
    return changeBinding(redeem, t('spouse.bindSuccess'), { icon: 'success' })
  }

  return {
    status,
    isVisible,
    loading,
    activeInvite,
    countdownSec,
    canRegenInviteNow,
    inviteQrDataUrl: computed(() => (qr.value.code === activeInvite.value?.code ? qr.value.dataUrl : '')),
    invite,
    redeemByCode,
    doUnbind: () => changeBinding(() => send(unbindFromSpouse), t('spouse.unbound')),
    accept: ({ id }: CoViewRequest) =>
      changeBinding(() => sendForBinding(acceptCoView, { id }), t('spouse.acceptedAndBound'), {
        icon: 'success',
      }),
    reject: ({ id }: CoViewRequest) => act(() => sendForBinding(rejectCoView, { id }).then(load)),
  }
}
