/** What the sections of a school's page share. */
import { inject, provide, type InjectionKey, type Ref, type ShallowRef } from 'vue'
import type { MessageKey } from '@/locale/lookup'
import type { InstitutionRecord } from '@/model/institution/institution'
import type { LoadState } from '@/ui/use-loader'
import type { ClassChoice } from './classes/use-class-choice'

/**
 * Each school has a context and sections of its own, made once something is known of it and gone when another school
 * takes its place. So no section ever resets anything, and nothing of one school can show under another.
 */
interface InstitutionDetail {
  readonly id: number
  /** It lies over the home list, and is no page of its own. */
  readonly isDrawer: boolean
  /** All that is known so far: first what its card has shown, then the whole record. A new object after each change. */
  readonly inst: Readonly<ShallowRef<InstitutionRecord>>
  /** "ready" when that is the whole record but for teachers and materials. */
  readonly state: Readonly<Ref<LoadState>>
  /** The school is in front. Voices, videos and open windows end when it no longer is. */
  readonly isActive: Readonly<Ref<boolean>>
  /** The page has slid in: what is heavy may begin. */
  readonly isSettled: Readonly<Ref<boolean>>
  /** The chosen class, tuition period, month and camp. */
  readonly choice: ClassChoice
  /** Loads the record anew, past every cache, while the old one stays. */
  reload(): Promise<void>
  /** Loads the record anew when it is more than a minute old. */
  renew(): void
  /** `requireLogin` for a tap on the school's page. The school stays open over the home list too. */
  requireAccount(reason: MessageKey, goOn?: () => unknown): boolean
  /** The arrow in the top bar: slides the school out, or goes back a page. */
  close(): void
}

const DETAIL: InjectionKey<InstitutionDetail> = Symbol('institution detail')

export function provideInstitutionDetail(detail: InstitutionDetail): void {
  provide(DETAIL, detail)
}

export function useInstitutionDetail(): InstitutionDetail {
  const detail = inject(DETAIL)
  if (!detail) throw new Error('useInstitutionDetail() outside of a school')
  return detail
}
