/** Whether the chat lies over the school, and the way to it through signing in. */
import { computed, ref, watch } from 'vue'
import { firstText } from '@/base/fields'
import { getAppLocale, translateMessage } from '@/locale/lookup'
import { institutionDisplayName } from '@/model/institution/home/card-readers'
import { pageUrl, usePage } from '@/phone/pages'
import { requireLogin } from '@/session/login-redirect'
import { getCurrentUser } from '@/session/session-store'
import { clearInstCsOverlay, peekInstCsOverlay, setInstCsOverlay } from '@/shell/links/hand-off'
import { useInstitutionDetail } from '../detail-context'

export type SchoolChat = ReturnType<typeof useSchoolChat>

export function useSchoolChat() {
  const { id, inst, isActive } = useInstitutionDetail()
  const { query, look } = usePage()
  const isOpen = ref(false)
  let isAskedByLink = query.openCs === '1'

  const title = computed(() => {
    const names = { name: firstText(inst.value, 'name', 'nameEn'), nameZh: firstText(inst.value, 'nameZh', 'name_zh') }
    return institutionDisplayName(names, getAppLocale(), translateMessage('instDetail.service'))
  })

  function onDetailService(): void {
    if (getCurrentUser()) return void (isOpen.value = true)
    setInstCsOverlay({ id, name: title.value })
    const back = pageUrl('/subPkg/institution-detail/institution-detail', { id, openCs: 1 })
    requireLogin(back, translateMessage('instDetail.loginService'))
  }

  function tryOpenPendingInstitutionCsOverlay(): void {
    const isHandedOver = peekInstCsOverlay().id === id
    if (!isActive.value || !getCurrentUser() || !(isAskedByLink || isHandedOver)) return
    isAskedByLink = false
    if (isHandedOver) clearInstCsOverlay()
    isOpen.value = true
  }

  const uid = () => getCurrentUser()?.uid
  // A page over it, such as a picture of the chat, leaves it open; a school that slides out of the home list does not.
  const hasSlidOut = () => look.front && !isActive.value
  watch([uid, hasSlidOut], () => (isOpen.value = false))
  watch([isActive, uid], tryOpenPendingInstitutionCsOverlay, { immediate: true })

  return { isOpen, title, onDetailService }
}
