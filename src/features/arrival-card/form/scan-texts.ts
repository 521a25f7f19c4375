import type { MessagePair } from '@/locale/family'

export type ScanKind = 'passport' | 'flight' | 'address'

export const SCAN_TEXTS: Record<ScanKind, Record<'button' | 'done' | 'helpTitle' | 'help', MessagePair>> = {
  passport: {
    button: ['拍照 / 从相册 识别护照', 'Photo / album · Passport'],
    done: ['护照识别完成', 'Passport scan done'],
    helpTitle: ['护照识别说明', 'Passport scan tip'],
    help: [
      '可拍照或从相册选择护照个人信息页，系统会识别姓名、性别、国籍、护照号码、护照有效期、出生地、出生日期并自动填入（手机号、邮箱需手动填写）。请保证照片清晰；识别后请逐项核对，未识别的护照字段请手动补全。',
      'Take a photo or pick the passport bio page. We fill name, sex, nationality, passport number, expiry, place of birth and date of birth (phone and email are manual). Use a clear photo; review and complete any missing passport fields.',
    ],
  },
  flight: {
    button: ['拍照 / 从相册 识别机票', 'Photo / album · Ticket'],
    done: ['机票识别完成', 'Ticket scan done'],
    helpTitle: ['机票识别说明', 'Ticket scan tip'],
    help: [
      '可拍照或从相册选择机票 / 登机牌，系统会尝试识别抵达日期、离境日期、航班号、入境方式等信息。请确保航司、航班号与日期清晰可见；识别后请核对行程，并根据提示补全未识别项。',
      'Take a photo or pick a ticket / boarding pass from your album. We try to fill arrival / departure dates, flight number, and mode of travel. Keep airline, flight number and dates readable; review and complete any missing trip fields afterward.',
    ],
  },
  address: {
    button: ['拍照 / 从相册 识别地址', 'Photo / album · Address'],
    done: ['地址识别完成', 'Address scan done'],
    helpTitle: ['地址识别说明', 'Address scan tip'],
    help: [
      '可拍照或从相册选择酒店确认函、租房合同或其他含马来西亚地址的图片，系统会尝试识别地址、邮编、州属与城市。请使用英文地址清晰的页面；识别后请核实拼写与邮编，必要时手动修正。',
      'Take a photo or pick a hotel confirmation, tenancy letter, or other Malaysia address document from your album. We try to fill address, postcode, state and city. Prefer clear English address text; verify spelling and postcode and edit if needed.',
    ],
  },
}
