import type { MessageKey } from '@/locale/lookup'

export type ScanKind = 'passport' | 'flight' | 'address'

export const SCAN_TEXTS: Record<ScanKind, Record<'button' | 'done' | 'helpTitle' | 'help', MessageKey>> = {
  passport: {
    button: 'arrivalForm.photoAlbumPassport',
    done: 'arrivalForm.passportScanDone',
    helpTitle: 'arrivalForm.passportScanTip',
    help: 'arrivalForm.passportScanHelp',
  },
  flight: {
    button: 'arrivalForm.photoAlbumTicket',
    done: 'arrivalForm.ticketScanDone',
    helpTitle: 'arrivalForm.ticketScanTip',
    help: 'arrivalForm.ticketScanHelp',
  },
  address: {
    button: 'arrivalForm.photoAlbumAddress',
    done: 'arrivalForm.addressScanDone',
    helpTitle: 'arrivalForm.addressScanTip',
    help: 'arrivalForm.addressScanHelp',
  },
}
