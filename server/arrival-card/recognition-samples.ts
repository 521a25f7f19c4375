/** There is no recogniser here: a photo stands for one of these samples, always for the same one. */
import { createHash } from 'node:crypto'
import { addDaysYmd, calendarDateKey } from '@/base/dates'
import type { LooseRecord } from '@/base/fields'
import type { RecognitionKind } from '@/model/arrival-card/calls'

function passport(nameZh: string, nameEn: string, passportNo: string, sex: string, dob: string): LooseRecord {
  const passportExpiry = `${new Date().getFullYear() + 4}-06-30`
  const raw = { 姓名: nameZh, 姓名拼音: nameEn, 国家码: 'CHN' }
  return {
    nameZh,
    nameEn,
    name: nameEn,
    passportNo,
    sex,
    dob,
    passportExpiry,
    nationality: 'CHN',
    placeOfBirth: 'CHN',
    raw,
  }
}

const inDays = (days: number) => addDaysYmd(calendarDateKey(), days)

const SAMPLES = {
  'passport-ocr': () => [
    passport('王小明', 'WANG XIAOMING', 'E00000011', 'MALE', '2016-04-12'),
    passport('李华', 'LI HUA', 'E00000012', 'FEMALE', '1988-09-23'),
    passport('赵一诺', 'ZHAO YINUO', 'EA0000013', 'FEMALE', '2018-01-30'),
    passport('刘洋', 'LIU YANG', 'EA0000014', 'MALE', '1985-11-05'),
  ],
  'idcard-ocr': () => [
    { nameZh: '王小明', idCardNo: '110101201604129912', gender: '男', birthDate: '2016-04-12', nationality: '中国' },
    {
      nameZh: '赵一诺',
      idCardNo: '310101201801309928',
      gender: '女',
      birthDate: '2018-01-30',
      nationality: '中国',
    },
  ],
  'address-ocr': () => [{ address1: '18 JALAN KIARA 3, MONT KIARA', address2: '50480 KUALA LUMPUR' }],
  'flight-ticket-ocr': () => [
    { flightNos: ['MH389'], arrivalDate: inDays(2), departureDate: inDays(23), travelMode: 'AIR' },
  ],
  'schedule-ocr': () => [
    {
      rows: [
        {
          time: '09:00-10:00',
          dayActivities: { 1: '自然拼读', 2: '绘本时间', 3: '自然拼读', 4: '儿歌律动', 5: '自然拼读' },
        },
        {
          time: '10:00-10:50',
          dayActivities: { 1: '口语游戏', 2: '单词寻宝', 3: '口语游戏', 4: '单词寻宝', 5: '小小剧场' },
        },
        { time: '10:50-11:20', activity: '茶点和自由活动', sharedDays: [1, 2, 3, 4, 5] },
        {
          time: '11:20-12:10',
          dayActivities: { 1: '动手做', 2: '趣味科学', 3: '画画说说', 4: '小厨师', 5: '户外观察' },
        },
        { time: '12:10-13:30', activity: '午餐', sharedDays: [1, 2, 3, 4, 5] },
      ],
    },
  ],
} satisfies Record<RecognitionKind, () => LooseRecord[]>

export function recognisePhoto(kind: RecognitionKind, photo: Buffer): LooseRecord {
  const samples = SAMPLES[kind]()
  return samples[createHash('sha256').update(photo).digest()[0]! % samples.length]!
}
