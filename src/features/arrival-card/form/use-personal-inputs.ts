/** The inputs of the first step: name, passport number, phone and e-mail. */
import { computed, ref, watch } from 'vue'
import { isValidEmail } from '@/model/account/email'
import { NAME_IN_CHINESE, sanitizePassportInput, validatePassportNo } from '@/model/arrival-card/form-checks'
import { MDAC_EMAIL_SUFFIX_OPTIONS } from '@/model/arrival-card/form-options'
import { localText } from '@/locale/lookup'
import { hasHanCharacter } from '@/model/text/han'
import { showDialog, showToast } from '@/phone/layers/feedback'
import { usePageTimers } from '@/phone/pages'
import { accountEmail, regFormDefaults, registeredEmailMask } from './account-details'
import { bi } from './field-texts'
import { finishMobile, finishName, passportRule, replaceDomain, typeEmail, typeMobile, typeName } from './input-rules'
import type { OpenForm } from './use-open-form'

const PINYIN_DELAY_MS = 260
const EMAIL_OFFER_DELAY_MS = 400
const FILLED_TOAST = { icon: 'success', duration: 1200 } as const

export function usePersonalInputs({ form, generation, edit, whileSameTraveler }: OpenForm) {
  const { later, laterOnTop } = usePageTimers()
  let cancelPinyin = () => {}
  const showsPlus = ref(false)
  watch(generation, () => (showsPlus.value = false))

  function onNameInput(typed: string): void {
    cancelPinyin()
    edit(typeName(form, typed))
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

  const suggestedEmailSuffix = computed(() => bi(...MDAC_EMAIL_SUFFIX_OPTIONS))
  const showRegEmailQuickFill = computed(() => accountEmail() !== '' && form.email === '')

  function applyRegisteredPhone(): void {
    const { phoneCode, mobile } = regFormDefaults()
    if (!mobile) return showToast(bi('账号未绑定手机号', 'No linked mobile on account'))
    edit({ phoneCode, mobile })
    showToast(bi('已填入手机号', 'Mobile filled'), FILLED_TOAST)
    if (showRegEmailQuickFill.value) laterOnTop(whileSameTraveler(offerRegisteredEmail), EMAIL_OFFER_DELAY_MS)
  }

  async function offerRegisteredEmail(): Promise<void> {
    const fill = whileSameTraveler(applyRegisteredEmail)
    const mask = registeredEmailMask()
    const isWanted = await showDialog({
      title: bi('使用已绑定邮箱', 'Use linked email'),
      text: bi(`是否一键填入邮箱 ${mask}？`, `Fill linked email ${mask}?`),
      confirmText: bi('一键填入', 'Fill'),
      cancelText: bi('稍后', 'Later'),
    })
    if (isWanted) fill()
  }

  function applyRegisteredEmail(): void {
    const email = accountEmail()
    if (!email) return showToast(bi('账号未绑定邮箱', 'No linked email on account'))
    if (!isValidEmail(email)) return showToast(bi('绑定邮箱格式无效', 'Linked email is invalid'))
    edit(typeEmail(email))
    showToast(bi('已填入邮箱', 'Email filled'), FILLED_TOAST)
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
