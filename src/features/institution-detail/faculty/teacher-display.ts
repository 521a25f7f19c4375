import { ref } from 'vue'
import type { TeacherCertificateCode } from '@/model/faculty/teacher-certificates'

/** Stays as it was chosen, from one school to the next. */
export const teachersViewMode = ref<'card' | 'detail'>('card')

/** A text of a teacher that is shown whole in a bubble. */
export interface TeacherText {
  label: string
  text: string
  /** Short enough to take in at once: the bubble goes sooner, and counts nothing down. */
  isGlance?: boolean
}

/** What both views of a teacher tell their section. */
export interface TeacherEvents {
  compare: [certificate: TeacherCertificateCode]
  read: [text: TeacherText]
}
