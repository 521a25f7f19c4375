/**
 * Chinese in Latin letters, without tones and with one reading for each character. The table is large: keep this file
 * out of what the tabs load.
 *
 *     chineseNameToPinyin('张三丰')   // "ZHANG · SANFENG"
 */
import { hasHanCharacter, splitChineseName } from './han'
import { PINYIN_ROWS } from './pinyin-table'

/** Surnames that aren't read as their characters usually are. */
const COMPOUND_SURNAME_PINYIN = new Map([
  ['长孙', 'ZHANGSUN'],
  ['单于', 'CHANYU'],
])

let pinyinCharIndex: Map<string, string> | undefined

function readTable(): Map<string, string> {
  const index = new Map<string, string>()
  for (const row of PINYIN_ROWS.trim().split('\n')) {
    const [syllable = '', characters = ''] = row.split(' ')
    for (const character of characters) index.set(character, syllable)
  }
  return index
}

/** A Chinese character that isn't in the table gives nothing; any other character stays. */
export function toPinyin(text: string, { separator = ' ' } = {}): string {
  const index = (pinyinCharIndex ??= readTable())
  return [...text].map(each => index.get(each) ?? (hasHanCharacter(each) ? '' : each)).join(separator)
}

/** "" for a name without Chinese characters. */
export function chineseNameToPinyin(name: unknown): string {
  if (!hasHanCharacter(name)) return ''
  const inCapitals = (part: string) => toPinyin(part, { separator: '' }).toUpperCase()
  const { surname, givenName } = splitChineseName(name)
  const surnamePart = COMPOUND_SURNAME_PINYIN.get(surname) ?? inCapitals(surname)
  return givenName ? `${surnamePart} · ${inCapitals(givenName)}` : surnamePart
}
