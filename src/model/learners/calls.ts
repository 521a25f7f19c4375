import { call } from '@/base/calls'

/** A PNG picture. */
export const drawSpouseInviteQr = call<{ code: string }>('GET', '/user/spouse/invite-qrcode')
