/** The inputs of the first step: name, passport number, phone and e-mail. */
import { computed, ref, watch } from 'vue'
import { isValidEmail } from '@/model/account/email'
import type { MdacForm } from '@/model/arrival-card/form'
import { NAME_IN_CHINESE, sanitizePassportInput, validatePassportNo } from '@/model/arrival-card/form-checks'
import { MDAC_EMAIL_SUFFIX_OPTIONS } from '@/model/arrival-card/form-options'
import { localText, t } from '@/locale/lookup'
import { hasHanCharacter } from '@/model/text/han'
import { showDialog, showToast } from '@/phone/layers/feedback'
import { usePageTimers } from '@/phone/pages'
import { accountEmail, regFormDefaults, registeredEmailMask } from './account-details'
import { finishMobile, finishName, passportRule, replaceDomain, typeEmail, typeMobile, typeName } from './input-rules'
import type { OpenForm } from './use-open-form'

const PINYIN_DELAY_MS = 260
const EMAIL_OFFER_DELAY_MS = 400
const FILLED_TOAST = { icon: 'success', duration: 1200 } as const

export function usePersonalInputs({ form, generation, edit, whileSameTraveler }: OpenForm) {
  const { later, laterOnTop } = usePageTimers()
  let cancelPinyin = () => {}
  const showsPlus = ref(false)
  /** Brings the Chinese name back when a slip in its spelling is taken back. */
  let spelled: Pick<MdacForm, 'nameZh' | 'nameEn'> | undefined
  watch(generation, () => {
    showsPlus.value = false
    spelled = undefined
  })

  function onNameInput(typed: string): void {
    cancelPinyin()
    const { nameZh, nameEn } = form
    if (nameZh && nameEn) spelled = { nameZh, nameEn }
    edit({ ...typeName(form, typed), ...(typed.trim().toUpperCase() === spelled?.nameEn && spelled) })
    if (hasHanCharacter(typed)) cancelPinyin = later(whileSameTraveler(spellName), PINYIN_DELAY_MS)
  }

  async function spellName(): Promise<void> {
    cancelPinyin()
    const typed = form.name
    const take = whileSameTraveler(edit)
    const changes = await finishName(typed)
    if (form.name === typed) take(changes)
  }

  async function onNameBlur(): Promise<void> {
    const askForSpelling = whileSameTraveler(() => {
      if (hasHanCharacter(form.name)) showToast(localText(NAME_IN_CHINESE), { duration: 2800 })
    })
    await spellName()
    askForSpelling()
  }

  function onPassportInput(typed: string): void {
    edit({ passportNo: sanitizePassportInput(typed) })
  }

  function onPassportBlur(): void {
    const fault = form.passportNo && validatePassportNo(form.passportNo, passportRule(form))
    if (fault) showToast(localText(fault), { duration: 2800 })
  }

  function onMobileInput(typed: string): void {
    const { keepsPlus, ...changes } = typeMobile(form, typed)
    showsPlus.value = keepsPlus
    edit(changes)
  }

  function onMobileBlur(): void {
    showsPlus.value = false
    edit(finishMobile(form))
  }

  const suggestedEmailSuffix = computed(() => localText([...MDAC_EMAIL_SUFFIX_OPTIONS]))
  const showRegEmailQuickFill = computed(() => accountEmail() !== '' && form.email === '')

  function applyRegisteredPhone(): void {
    const { phoneCode, mobile } = regFormDefaults()
    if (!mobile) return showToast(t('arrivalForm.noLinkedMobileOnAccount'))
    edit({ phoneCode, mobile })
    showToast(t('arrivalForm.mobileFilled'), FILLED_TOAST)
    if (showRegEmailQuickFill.value) laterOnTop(whileSameTraveler(offerRegisteredEmail), EMAIL_OFFER_DELAY_MS)
  }

  async function offerRegisteredEmail(): Promise<void> {
    const fill = whileSameTraveler(applyRegisteredEmail)
    const mask = registeredEmailMask()
    const isWanted = await showDialog({
      title: t('arrivalForm.useLinkedEmail'),
      text: t('arrivalForm.fillLinkedEmail', { mask }),
      confirmText: t('arrivalForm.fill'),
      cancelText: t('arrivalForm.later'),
    })
    if (isWanted) fill()
  }

  function applyRegisteredEmail(): void {
    const email = accountEmail()
    if (!email) return showToast(t('arrivalForm.noLinkedEmailOnAccount'))
    if (!isValidEmail(email)) return showToast(t('arrivalForm.linkedEmailIsInvalid'))
    edit(typeEmail(email))
    showToast(t('arrivalForm.emailFilled'), FILLED_TOAST)
  }

  return {
    mobileText: computed(() => (showsPlus.value ? '+' : '') + form.mobile),
    showRegPhoneQuickFill: computed(() => form.mobile === '' && regFormDefaults().mobile !== ''),
    showRegEmailQuickFill,
    suggestedEmailSuffix,
    onNameInput,
    onNameBlur,
    spellName,
    onPassportInput,
    onPassportBlur,
    onMobileInput,
    onMobileBlur,
    applyRegisteredPhone,
    applyRegisteredEmail,
    applyEmailSuffixHint: () => edit(replaceDomain(form.email, suggestedEmailSuffix.value)),
  }
}
