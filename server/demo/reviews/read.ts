/** Reads the reviews of this folder: who and what else there is to tell, then the words in two languages. */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { MediaRef } from '@/base/media-ref'
import type { Texts } from '../../core/problem'
import { projectDir } from '../../core/project'
import { demoMedia, demoMediaRef, type DemoMediaName } from '../media'

export interface ToldReview {
  /** The id of the school or the item. */
  readonly about: number
  readonly family: string
  readonly rating: number
  readonly daysAgo: number
  readonly words: Texts
  readonly isStudent: boolean
  readonly isAnonymous: boolean
  /** The words are what the server has understood. */
  readonly isSpoken: boolean
  readonly images: readonly MediaRef[]
  readonly videos: readonly MediaRef[]
  /** The answer of the school. */
  readonly reply: Texts | null
  /** What the family added, so many days later. */
  readonly followup: { readonly daysLater: number; readonly words: Texts } | null
}

/**
 * A section starts with '# ' and the id, and blank lines part its reviews. Text before the first
 * heading loses its first block as a heading, so an empty start adds nothing.
 */
export function readToldReviews(file: string): ToldReview[] {
  const sections = readFileSync(join(projectDir, 'server/demo/reviews', file), 'utf8').split(/^# /m)
  return sections.flatMap(section => {
    const [heading = '', ...reviews] = section.trim().split('\n\n')
    // `parseInt` stops at the first character that is no digit, so a name may follow the id in the
    // heading.
    return reviews.map(review => ({ about: parseInt(heading), ...readReview(review.split('\n')) }))
  })
}

/**
 * The first line holds the facts in fixed order, such as 'Lin, 5 stars, 12 days ago, student,
 * lesson-music'. The two lines after it are the words, Chinese and then English. Lines starting
 * with '> ' are the school's reply, and a line such as '28 days later' opens the follow-up.
 */
function readReview([facts = '', ...lines]: readonly string[]): Omit<ToldReview, 'about'> {
  const [family = '', stars = '', age = '', ...extras] = facts.split(', ')
  const replies = lines.filter(line => line.startsWith('> ')).map(line => line.slice(2))
  const later = lines.findIndex(line => line.endsWith(' days later'))
  // A hyphen marks an extra as media, which 'student', 'anonymous' and 'spoken' lack. 'clip
  // swimming-class' becomes 'clips/swimming-class.mp4'; the others are taken as scenes.
  const media = extras.filter(extra => extra.includes('-'))
  return {
    family,
    rating: parseInt(stars),
    daysAgo: parseInt(age),
    words: textsAt(lines, 0),
    isStudent: extras.includes('student'),
    isAnonymous: extras.includes('anonymous'),
    isSpoken: extras.includes('spoken'),
    images: media.filter(name => !name.startsWith('clip ')).map(name => mediaOf(`scenes/${name}.svg`)),
    videos: media.filter(name => name.startsWith('clip ')).map(name => mediaOf(`clips/${name.slice(5)}.mp4`)),
    reply: replies.length ? textsAt(replies, 0) : null,
    followup: later < 0 ? null : { daysLater: parseInt(lines[later]!), words: textsAt(lines, later + 1) },
  }
}

/**
 * Throws if either language is missing or empty, so half a translation stops the reading instead
 * of showing up as a blank text.
 */
function textsAt(lines: readonly string[], index: number): Texts {
  const [first, second] = lines.slice(index)
  if (!first || !second) throw new Error(`Words in one language only: ${lines.join(' / ')}`)
  return [first, second]
}

/**
 * Names here come from text files, which the compiler cannot check, so the lookup has to come
 * before the cast.
 */
function mediaOf(name: string): MediaRef {
  if (!(name in demoMedia)) throw new Error(`There is no ${name}`)
  return demoMediaRef(name as DemoMediaName)
}
