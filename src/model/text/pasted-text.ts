import { countCodePoints } from '@/base/text'

const BUTTONS = /说点什|评论一下|写评论|转发|收藏|点赞/
const COUNTER = /^[赞评藏转]\s*\d*$/
const SHORT_NUMBERS = /^[\d\s.…·]{1,12}$/
const HEADLINE = /探校|小红书|吉隆坡英语|不是所有.+都适合/

/** Timetables are often copied out of posts; these lines of a post are no part of one. */
export function isSocialPostNoiseLine(line: string): boolean {
  const text = line.trim()
  if (!text || BUTTONS.test(text) || COUNTER.test(text) || SHORT_NUMBERS.test(text)) return true
  return countCodePoints(text) > 12 && HEADLINE.test(text)
}
