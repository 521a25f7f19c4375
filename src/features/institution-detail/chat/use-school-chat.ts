/** Whether the chat lies over the school, and the way to it through signing in. */
import { computed, ref, watch } from 'vue'
import { firstText } from '@/base/fields'
import { t } from '@/locale/lookup'
import { institutionDisplayName } from '@/model/institution/home/card-readers'
import { usePage } from '@/phone/pages'
import { getCurrentUser } from '@/session/session-store'
import { useInstitutionDetail } from '../detail-context'

export type SchoolChat = ReturnType<typeof useSchoolChat>

export function useSchoolChat() {
  const { inst, isActive, requireAccount } = useInstitutionDetail()
  const { query, look } = usePage()
  const isOpen = ref(false)
  let isAskedByLink = query.openCs === '1'

  const title = computed(() => {
    const names = { name: firstText(inst.value, 'name', 'nameEn'), nameZh: firstText(inst.value, 'nameZh', 'name_zh') }
    return institutionDisplayName(names, t('instDetail.service'))
  })

  function onDetailService(): void {
    if (requireAccount('instDetail.loginService', onDetailService)) isOpen.value = true
  }

  function openWhenAskedByLink(): void {
    if (!isActive.value || !getCurrentUser() || !isAskedByLink) return
    isAskedByLink = false
    isOpen.value = true
  }

  const uid = () => getCurrentUser()?.uid
  // A page over it, such as a picture of the chat, leaves it open; a school that slides out of the home list does not.
  const hasSlidOut = () => look.front && !isActive.value
  watch([uid, hasSlidOut], () => (isOpen.value = false))
  watch([isActive, uid], openWhenAskedByLink, { immediate: true })

  return { isOpen, title, onDetailService }
}
