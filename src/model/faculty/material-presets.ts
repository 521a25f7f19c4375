/** Textbook series that the app knows without asking the server. Their covers come from those who use them. */
import type { TeachingLevelFields, TeachingLevelPayload } from './material-levels'
import type { TeachingMaterialTemplate } from './materials'

/**
 * Names are added by each preset below. Units are not given there at all, so they count as empty.
 */
type LevelMeta = Omit<TeachingLevelPayload, 'name' | 'units'>

/** What level 1 to 6 of a series for young learners usually stands for. */
const TEACHING_LEVEL_PRESET_META: readonly LevelMeta[] = [
  ['5 - 6', '幼儿园大班-小学一年级启蒙', 'Pre-A1', 'YLE Starters'],
  ['6 - 7', '小学 1-2 年级', 'Pre-A1', 'YLE Starters'],
  ['7 - 8', '小学 2-3 年级', 'A1', 'YLE Movers'],
  ['8 - 9', '小学 3-4 年级', 'A1', 'YLE Movers'],
  ['9 - 10', '小学 4-5 年级', 'A2', 'YLE Flyers'],
  ['10 - 11', '小学 5-6 年级', 'A2', 'YLE Flyers / KET'],
].map(([suggestedAge = '', domesticStage = '', cefr = '', cambridgeExam = '']) => ({
  suggestedAge,
  domesticStage,
  cefr,
  cambridgeExam,
}))

/** By book, unit 1 to 9. */
const BIG_ENGLISH_UNIT_TITLES: readonly (readonly string[])[] = [
  [
    'Good Morning, Class!',
    'My Family',
    'My Body',
    'My Favorite Clothes',
    'Busy at Home',
    'On the Farm',
    'Party Time',
    'Fun and Games',
    'Play Time',
  ],
  [
    'In My Classroom',
    'My Games',
    'In My House',
    'In My Town',
    'My Dream Job',
    'My Day',
    'My Favorite Food',
    'Wild Animals',
    'Fun All Year',
  ],
  [
    'Wake Up!',
    'Lots of Jobs!',
    'Working Hard!',
    'Amazing Animals',
    'Wonderful Weather!',
    'Smells Good!',
    'Fabulous Food!',
    'Healthy Living',
    'School Trips!',
  ],
  [
    'Kids in My Class',
    'Our Schedule',
    'Food Around the World',
    'How Do You Feel?',
    'Weird and Wild',
    'Life Long Ago',
    'Special Days',
    'Hobbies',
    'Learning New Things',
  ],
  [
    'My Interests',
    'Family Ties',
    'Helping Others',
    'Shopping Around',
    'Vacation Time',
    'The Future',
    "What's That?",
    'Where Do They Come From?',
    'How Adventurous Are You?',
  ],
  [
    'All About School',
    'Amazing Young People',
    'Dilemmas',
    'Dreams for the Future',
    'If I Could Fly...',
    'The Coolest School Subjects',
    'Mysteries!',
    'Why Is It Famous?',
    "That's Entertainment!",
  ],
]

/**
 * No covers are given, so a merge keeps those of the material. One with two covers and no level
 * details, filled from a preset of six levels, comes out with six levels, its own two covers and
 * four empty ones.
 */
function preset(
  id: string,
  name: string,
  text: string,
  note: string,
  levels: TeachingLevelFields[],
): TeachingMaterialTemplate {
  return { id, name, text, note, images: [], levels }
}

/**
 * The merge looks here after the templates that its caller passes, so one of those with the same
 * series name wins. Materials find a preset by its text, whatever the case or the number of
 * spaces. A changed text no longer matches materials that carry the old one.
 */
export const TEACHING_MATERIAL_TEMPLATE_PRESETS: readonly TeachingMaterialTemplate[] = [
  preset(
    'cambridge',
    'Cambridge Power Up',
    'Power Up',
    '剑桥国际少儿英语体系，按 Level 递进学习，覆盖 YLE 考试路径；上传封面后各级别信息将自动带入，可按需修改。',
    TEACHING_LEVEL_PRESET_META.map((meta, index) => ({ name: `Level ${index + 1}`, ...meta })),
  ),
  ...BIG_ENGLISH_UNIT_TITLES.map((titles, index) => {
    const book = index + 1
    const name = `Big English 2nd L${book}`
    // One book is a series here, and its units take the place of levels. All units of a book share
    // one entry of the level table: L3 has index 2, which gives 7 - 8, A1 and YLE Movers. The same
    // index picks the unit titles, so both tables must keep the order of the books.
    return preset(
      `tm_big_english_2nd_l${book}`,
      name,
      name,
      `Big English 2nd Edition Level ${book}，共 9 个 Unit；上传各 Unit 封面后单元名称将自动带入。`,
      titles.map((title, unit) => ({ name: `Unit ${unit + 1} ${title}`, ...TEACHING_LEVEL_PRESET_META[index] })),
    )
  }),
]
