/** Textbook series, as the platform describes them and as schools say that they teach with them. */
import { teachingLevelPayload, type TeachingLevelPayload } from '@/model/faculty/material-levels'
import type { TeachingMaterialPayload } from '@/model/faculty/materials'
import { paper, type Paper } from './pictures'

/**
 * The payload fields are optional here; teachingLevelPayload makes the full payload from them. The
 * cover stays a file name until templateOf turns it into a reference.
 */
interface Level extends Partial<TeachingLevelPayload> {
  readonly name: string
  readonly cover: Paper
}

interface Series {
  readonly text: string
  readonly note: string
  readonly levels: readonly Level[]
}

/**
 * Units come as one string, cut at " | " with its spaces. A comma would not do as separator, since
 * titles such as "Hello, Pip!" contain one. The tuple is read by position: age, CEFR, Cambridge
 * exam, school stage.
 */
const level = (
  cover: Paper,
  name: string,
  [suggestedAge, cefr, cambridgeExam, domesticStage]: readonly [string, string, string, string],
  units: string,
): Level => ({ cover, name, suggestedAge, cefr, cambridgeExam, domesticStage, units: units.split(' | ') })

/**
 * Other functions find a level by its place in the list, not by the number in its name: "Level 3"
 * of Teacup Talk is number 1. New levels therefore belong at the end, or the numbers that schools
 * use will shift. The satisfies clause checks the shape but keeps the literal keys, which
 * SeriesName needs.
 */
export const series = {
  palmTree: {
    text: 'Palm Tree English',
    note: '六级少儿综合英语，从自然拼读到独立写作。每级八个单元，配有故事音频和课堂游戏卡。',
    levels: [
      level(
        'textbook-01',
        'Level 1 · Pip & Palm',
        ['5 - 6', 'Pre-A1', 'YLE Starters', '幼儿园大班-小学一年级'],
        'Hello, Pip! | My Nest | Red, Blue, Mango | Ten Little Geckos | Rain on the Roof | Who Is Hungry? | Up and Down | Good Night, Palm',
      ),
      level(
        'textbook-02',
        'Level 2 · Boots & Rain',
        ['6 - 7', 'Pre-A1', 'YLE Starters', '小学 1-2 年级'],
        'Puddles | The Yellow Boots | At the Bus Stop | My Street | Lunch Boxes | Where Is Grandpa? | The Big Umbrella | Sun Again',
      ),
      level(
        'textbook-03',
        'Level 3 · Gecko Steps',
        ['7 - 8', 'A1', 'YLE Movers', '小学 2-3 年级'],
        'One Step at a Time | The House with Many Stairs | Night Noises | Market Day | A Letter for Mei | Faster, Slower | The Lost Tail | Home by Six',
      ),
      level(
        'textbook-04',
        'Level 4 · Kite Weather',
        ['8 - 9', 'A1', 'YLE Movers', '小学 3-4 年级'],
        'Wind from the Sea | Paper and String | Our Team | What Went Wrong? | The Tallest Tree | Yesterday’s Storm | A Map of the Sky | Let Go!',
      ),
      level(
        'textbook-05',
        'Level 5 · Salt & Sail',
        ['9 - 10', 'A2', 'YLE Flyers', '小学 4-5 年级'],
        'Leaving Harbour | Knots | The Cook’s Secret | No Wind | Islands without Names | If I Were Captain | Messages | Land',
      ),
      level(
        'textbook-06',
        'Level 6 · Moth & Lamp',
        ['10 - 11', 'A2', 'YLE Flyers / KET', '小学 5-6 年级'],
        'Things That Shine | Have You Ever…? | The Night Market | Small Wings | Rules and Reasons | Reported by a Moth | Power Cut | First Light',
      ),
    ],
  },
  teacupTalk: {
    text: 'Teacup Talk',
    note: '情境口语课本：点餐、问路、看病、和邻居聊天。每课一段真实录音。',
    levels: [
      level(
        'textbook-08',
        'Level 3',
        ['12 - 13', 'A2', 'KET', '初中 1-2 年级、成人'],
        'Two Teas, Please | Small Talk in the Lift | At the Clinic | Renting a Flat | Your Child’s Teacher | Saying No Nicely',
      ),
    ],
  },
  nineHills: {
    text: 'Nine Hills Writing',
    note: '写作课本：一座山一种文体，从明信片写到议论文。',
    levels: [
      level(
        'textbook-07',
        'Level 5',
        ['12 - 14', 'B1', 'PET', '初中阶段'],
        'Postcards | A Day in Order | People I Know | How It Works | Two Sides | A Story with a Turn | Letters That Ask | Reviews | My View',
      ),
    ],
  },
} satisfies Readonly<Record<string, Series>>

export type SeriesName = keyof typeof series

/**
 * Images and levels run in parallel: the cover at an index belongs to the level at the same index,
 * and material relies on this when it picks some of them. Each call builds new lists, so changing
 * a result leaves series as it is.
 */
export function templateOf({ text, note, levels }: Series) {
  return {
    name: text,
    text,
    note,
    images: levels.map(({ cover }) => paper(cover)),
    levels: levels.map(each => teachingLevelPayload(each, 0)),
  }
}

/** What a school teaches with; `levels` counts from 1 and is the whole series when it is left out. */
export function material(name: SeriesName, note?: string, levels?: readonly number[]): TeachingMaterialPayload {
  const template = templateOf(series[name])
  // Levels are counted from 1 and indexes from 0: [2, 3, 4] becomes [1, 2, 3]. Without levels, the
  // indexes of the whole series are taken.
  const chosen = levels?.map(number => number - 1) ?? template.levels.map((_, index) => index)
  // Under the name of the series, the template's covers would take the places of these, beginning with level 1.
  const span = levels ? ` ${[...new Set([levels[0], levels.at(-1)])].join('–')}` : ''
  // For palmTree with [2, 3, 4] the text is "Palm Tree English 2–4", with three covers and three
  // levels; with [2] the Set folds both ends into one and it ends in "2". The span reads just the
  // first and last number, so list them in ascending order and within the series.
  return {
    text: template.text + span,
    note: note ?? template.note,
    images: chosen.map(index => template.images[index] ?? ''),
    levelCount: chosen.length,
    levels: chosen.flatMap(index => template.levels[index] ?? []),
  }
}

/** The textbook of a class: one level of a series. */
export function textbook(name: SeriesName, number = 1) {
  const { text, levels } = templateOf(series[name])
  // A number beyond the series gives a textbook without units, not an error. For teacupTalk and
  // nineHills, which have one level each, just the default 1 finds units.
  const units = levels[number - 1]?.units ?? []
  return { name: text, added: true, units: units.map(title => ({ title })) }
}
