/** Made-up classes, which show a family what the page of a school without classes could look like. */
import type { AppLocale } from '@/locale/lookup'
import { nationalityFlagImageUrl } from '../countries/nationality-flags'
import { pickByLocale } from '../text/bilingual'
import { describeSeats, type ClassFields, type SeatFields, type ShownSeat } from './class-views'
import type { DemoClassKey } from './class-list'

/** A made-up class for institutions that have entered none. Pages mark it with `demoClassMark`. */
interface DemoClass extends SeatFields {
  key: DemoClassKey
  label: string
  labelEn: string
  maxCount: number
  minEnrolled: number
  maxEnrolled: number
  enrolled: number
  isDemo: true
}

const DEMO_CLASSES: readonly Omit<DemoClass, 'enrolled' | 'isDemo' | keyof SeatFields>[] = [
  { key: 'kids', label: '少儿班', labelEn: 'Kids class', maxCount: 6, minEnrolled: 2, maxEnrolled: 6 },
  { key: 'teens', label: '青少年班', labelEn: 'Teen class', maxCount: 8, minEnrolled: 4, maxEnrolled: 8 },
  { key: 'adult', label: '成人班', labelEn: 'Adult class', maxCount: 10, minEnrolled: 6, maxEnrolled: 10 },
]

const DEMO_SEAT_NATIONALITIES = [
  '中国',
  '马来西亚',
  '新加坡',
  '日本',
  '韩国',
  '泰国',
  '印度尼西亚',
  '越南',
  '菲律宾',
  '沙特阿拉伯',
] as const

/** Three classes whose seats depend on the institution and the date: with a Monday, they change week by week. */
export function buildDemoEnrollmentClasses(
  institution: Pick<ClassFields, 'id'> | null | undefined,
  date: Date,
): DemoClass[] {
  const id = Math.floor(Math.abs(institution?.id ?? 0))
  const seed = id + 37 * (date.getMonth() + 1) + 11 * date.getDate()
  return DEMO_CLASSES.map((demo, index) => {
    const enrolled = demo.minEnrolled + ((seed + index) % (demo.maxEnrolled - demo.minEnrolled + 1))
    const seats = Array.from({ length: demo.maxCount }, (_, seat) =>
      seat < enrolled ? buildDemoSeat(seed + 7 * index + seat) : ({ filled: false } as const),
    )
    return { ...demo, enrolled, ...describeSeats(seats), isDemo: true }
  })
}

function buildDemoSeat(seed: number): ShownSeat {
  const nationality = DEMO_SEAT_NATIONALITIES[seed % DEMO_SEAT_NATIONALITIES.length]!
  return {
    filled: true,
    hidden: false,
    studentHidden: false,
    name: '',
    age: '',
    nationality,
    gender: seed % 2 ? 'female' : 'male',
    flagImgUrl: nationalityFlagImageUrl(nationality),
    hiddenInfo: false,
    hiddenNationality: false,
  }
}

/** The mark that a page puts beside a made-up class; "" for a real one. */
export function demoClassMark({ isDemo }: { isDemo?: boolean }, locale: AppLocale): string {
  return isDemo ? pickByLocale('示例', 'Sample', locale) : ''
}
