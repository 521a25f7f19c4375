/** The certificates of English teachers, and what the comparison sheet tells about them. */
import { toList, toText } from '@/base/fields'

/** The only ones that a teacher's record keeps, in the editor's order. */
export const TEACHER_CERTIFICATE_CODES = ['TESOL', 'CELTA', 'DELTA', 'TEFL'] as const

/**
 * Derived from the array above, which `as const` keeps as four literals instead of plain strings.
 * A code added there is at once allowed as a catalogue id and let through by
 * normalizeTeacherCertificates. The compiler does not ask for a catalogue entry to go with it,
 * though, since the catalogue is an ordinary array.
 */
export type TeacherCertificateCode = (typeof TEACHER_CERTIFICATE_CODES)[number]

/**
 * One certificate on the comparison sheet. Texts that differ by language come as a Zh and an En
 * field, and none is optional, so an entry that lacks one language does not compile.
 */
interface TeacherCertificate {
  id: TeacherCertificateCode
  /**
   * A closed set of names, not colour values. Each of the four entries below uses a different one.
   */
  theme: 'navy' | 'green' | 'purple' | 'orange'
  nameZh: string
  nameEn: string
  /** English in both languages. */
  fullName: string
  /** Who awards it. */
  bodyZh: string
  bodyEn: string
  /** Out of 5. */
  stars: number
  recognitionZh: string
  recognitionEn: string
  /** What it is typically used for. */
  scopesZh: readonly string[]
  /**
   * The type does not tie this list to the Chinese one. The entries keep both at the same length
   * and in the same order, so a scope added to one needs its counterpart in the other.
   */
  scopesEn: readonly string[]
  abilitiesZh: readonly string[]
  /**
   * Paired with the Chinese list in the same way. The length varies by certificate: TEFL has
   * three, TESOL four, CELTA and DELTA five.
   */
  abilitiesEn: readonly string[]
  /**
   * Whole sentences and not a grade, so they need room for running text.
   */
  difficultyZh: string
  difficultyEn: string
}

/**
 * The order here is CELTA, DELTA, TESOL, TEFL, while TEACHER_CERTIFICATE_CODES begins with TESOL.
 * An index into one list therefore does not fit the other, and an entry has to be found by its id.
 */
export const TEACHER_CERTIFICATE_CATALOGUE: readonly TeacherCertificate[] = [
  {
    id: 'CELTA',
    theme: 'navy',
    nameZh: '剑桥英语教师资格证',
    nameEn: 'Cambridge English Teaching Certificate',
    fullName: 'Certificate in English Language Teaching to Adults',
    bodyZh: '剑桥大学',
    bodyEn: 'University of Cambridge',
    stars: 5,
    recognitionZh: '全球高认可度',
    recognitionEn: 'High global recognition',
    scopesZh: ['国际学校', '语言培训机构', '成人英语教学'],
    scopesEn: ['International schools', 'Language centers', 'Adult English teaching'],
    abilitiesZh: ['专业教学方法', '课堂互动能力', '发音与语法纠错', '根据学生水平调整教学', '真实课堂教学训练'],
    abilitiesEn: [
      'Professional teaching methodology',
      'Classroom interaction skills',
      'Pronunciation & grammar correction',
      'Adapt teaching to learner level',
      'Real classroom teaching practice',
    ],
    difficultyZh: '通过率并不轻松，需要大量教学实践、课堂观察、教案设计与真实授课考核，即使母语教师也可能无法通过。',
    difficultyEn:
      'Not an easy pass; requires extensive teaching practice, classroom observation, lesson planning and assessed teaching. Even many native speakers may not pass.',
  },
  {
    id: 'DELTA',
    theme: 'green',
    nameZh: '剑桥高级英语教学文凭',
    nameEn: 'Cambridge Advanced Teaching Diploma',
    fullName: 'Diploma in English Language Teaching to Adults',
    bodyZh: '剑桥大学',
    bodyEn: 'University of Cambridge',
    stars: 5,
    recognitionZh: '全球高认可度',
    recognitionEn: 'High global recognition',
    scopesZh: ['高级英语教学', 'IELTS / 商务英语', '课程设计与培训'],
    scopesEn: ['Advanced English teaching', 'IELTS / Business English', 'Curriculum design & training'],
    abilitiesZh: ['高阶英语教学能力', '课程设计能力', 'IELTS / 商务英语培训能力', '学习问题分析能力', '教师培训能力'],
    abilitiesEn: [
      'Advanced English teaching ability',
      'Curriculum design ability',
      'IELTS / Business English training',
      'Learner-problem analysis',
      'Teacher training ability',
    ],
    difficultyZh: 'CELTA 的进阶课程，属于国际英语教学领域的高阶专业认证，通常要求具备多年教学经验。',
    difficultyEn:
      'An advanced progression of CELTA and a high-level professional certification in international English teaching, usually requiring years of experience.',
  },
  {
    id: 'TESOL',
    theme: 'purple',
    nameZh: '国际英语教师资格证',
    nameEn: 'International English Teacher Certificate',
    fullName: 'Teaching English to Speakers of Other Languages',
    bodyZh: '国际英语教学体系认证',
    bodyEn: 'International English teaching certification systems',
    stars: 4,
    recognitionZh: '全球广泛认可',
    recognitionEn: 'Widely recognised globally',
    scopesZh: ['ESL 英语教学', '国际英语教育', '青少儿与成人英语教学'],
    scopesEn: ['ESL teaching', 'International English education', 'Youth & adult English teaching'],
    abilitiesZh: ['系统英语教学知识', '课堂管理能力', '发音与口语训练能力', '第二语言教学能力'],
    abilitiesEn: [
      'Systematic English teaching knowledge',
      'Classroom management',
      'Pronunciation & speaking training',
      'Second-language teaching ability',
    ],
    difficultyZh: '国际主流资格认证之一，适合不同国家与地区的英语教学场景。',
    difficultyEn: 'A mainstream international teaching qualification suited to English classrooms worldwide.',
  },
  {
    id: 'TEFL',
    theme: 'orange',
    nameZh: '国际英语教学资格证',
    nameEn: 'International TEFL Certificate',
    fullName: 'Teaching English as a Foreign Language',
    bodyZh: '国际英语教学体系认证',
    bodyEn: 'International English teaching certification systems',
    stars: 4,
    recognitionZh: '国际通用资格',
    recognitionEn: 'Internationally common qualification',
    scopesZh: ['非英语国家教学', 'ESL 英语教学', '海外英语教学'],
    scopesEn: ['Non-English-speaking countries', 'ESL teaching', 'Overseas English teaching'],
    abilitiesZh: ['适合非母语学生的教学方法', '听说读写综合训练能力', '理解亚洲学生学习难点'],
    abilitiesEn: [
      'Methods for non-native learners',
      'Integrated listening/speaking/reading/writing training',
      'Understanding Asian learners’ challenges',
    ],
    difficultyZh: '主要面向「把英语当外语学习」的学生，如中国、马来西亚、泰国等国家的英语课堂。',
    difficultyEn:
      'Primarily for learners studying English as a foreign language, such as classrooms in China, Malaysia and Thailand.',
  },
]

/** Each known certificate once, in the given order. */
export function normalizeTeacherCertificates(list: unknown): TeacherCertificateCode[] {
  // Upper-casing comes before the Set, so that spellings of one code fall together. ['tefl',
  // 'TEFL', 'IELTS', 'Celta'] becomes TEFL, IELTS, CELTA, and the filter below then leaves TEFL
  // and CELTA.
  const codes = new Set(toList(list).map(code => toText(code).toUpperCase()))
  // A Set keeps the order of first insertion, so the result follows the stored list and not the
  // editor's order. The cast is needed because this filter does not narrow the type; it holds
  // because only strings equal to a known code pass.
  return [...codes].filter(code => TEACHER_CERTIFICATE_CODES.some(known => known === code)) as TeacherCertificateCode[]
}
