/** Photos of a passport, a ticket or an address, read into the form of the traveler for whom they were taken. */
import { reactive } from 'vue'
import { toText, type LooseRecord } from '@/base/fields'
import { t } from '@/locale/lookup'
import { isMediaPickCancelled } from '@/media/upload/pick'
import {
  blankMdacForm,
  MDAC_IDENTITY_FIELDS,
  MDAC_PASSPORT_REVIEW_FIELDS,
  MDAC_STEP_FIELDS,
  type MdacField,
} from '@/model/arrival-card/form'
import { sanitizePassportInput } from '@/model/arrival-card/form-checks'
import { mergeFlightOcrIntoForm, mergePassportOcrIntoForm } from '@/model/arrival-card/recognition-merge'
import { showActionSheet, showToast } from '@/phone/layers/feedback'
import { scanAddressPhoto, scanFlightTicketPhoto, scanPassportPhoto } from '@/records/recognition'
import { wordsOf } from '@/ui/use-action'
import { SCAN_TEXTS, type ScanKind } from './scan-texts'
import type { OpenForm } from './use-open-form'
import type { Stay } from './use-stay'
import type { Step, Steps } from './use-steps'
import type { Travelers } from './use-travelers'

interface Scan {
  read: typeof scanPassportPhoto
  take: (result: LooseRecord) => void | Promise<void>
  step: Step
  /** Those that the photo should have filled. */
  fields: readonly MdacField[]
  failureMs?: number
}

export function useScans(
  { form, edit, clashText, whileSameTraveler }: OpenForm,
  steps: Steps,
  stay: Stay,
  { turnToHolder }: Travelers,
) {
  const running = reactive(new Set<ScanKind>())

  function takePassport(result: LooseRecord): void {
    const passport = { ...result, passportNo: sanitizePassportInput(toText(result.passportNo)) }
    turnToHolder(mergePassportOcrIntoForm(blankMdacForm(), passport))
    // Where the form had none, it holds the usual answers about the rest of the card now.
    edit(mergePassportOcrIntoForm(form, passport), { forceProfile: true, entered: MDAC_IDENTITY_FIELDS })
  }

  const takeFlight = (result: LooseRecord) => edit(mergeFlightOcrIntoForm(form, result))

  const takeAddress = ({ address1, address2 }: LooseRecord) =>
    stay.takeScannedAddress({
      address1: toText(address1) || form.address1,
      address2: toText(address2) || form.address2,
    })

  const scans: Record<ScanKind, Scan> = {
    passport: { read: scanPassportPhoto, take: takePassport, step: 1, fields: MDAC_PASSPORT_REVIEW_FIELDS },
    flight: { read: scanFlightTicketPhoto, take: takeFlight, step: 2, fields: MDAC_STEP_FIELDS[2], failureMs: 3000 },
    address: { read: scanAddressPhoto, take: takeAddress, step: 3, fields: MDAC_STEP_FIELDS[3], failureMs: 3000 },
  }

  async function openScanSheet(kind: ScanKind): Promise<void> {
    if (running.has(kind)) return
    const scan = scans[kind]
    const take = whileSameTraveler(async (result: LooseRecord) => {
      const taken = scan.take(result)
      // A passport may have brought its holder's card onto the page by now.
      const reviewResult = whileSameTraveler(review)
      await taken
      reviewResult(kind)
    })
    try {
      const source = await showActionSheet([t('arrivalForm.takePhoto'), t('arrivalForm.chooseFromAlbum')])
      running.add(kind)
      await take(await scan.read(source === 0 ? { cameraOnly: true } : { albumOnly: true }))
    } catch (error) {
      if (!isMediaPickCancelled(error))
        showToast(wordsOf(error) || t('common.recognitionFailed'), { duration: scan.failureMs })
    } finally {
      running.delete(kind)
    }
  }

  function review(kind: ScanKind): void {
    const { step, fields } = scans[kind]
    const gap = fields.find(field => !steps.fieldFilled(field))
    steps.currentStep.value = step
    if (gap) {
      showToast(t('arrivalForm.scanHasGaps'), { duration: 2400 })
      steps.showStep(step, gap)
    } else if (!clashText.value) showToast(t(SCAN_TEXTS[kind].done), { icon: 'success', duration: 1600 })
  }

  return { running, openScanSheet }
}
