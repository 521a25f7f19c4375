import { shallowRef } from 'vue'
import { hasHanCharacter } from '@/model/text/han'

type Speller = (name: unknown) => string

const speller = shallowRef<Speller>()

/** A Chinese name in Latin letters, for templates: "" until the table has been loaded, which the first name asks for. */
export function pinyinOf(name: string): string {
  if (!hasHanCharacter(name)) return ''
  if (!speller.value) {
    void import('@/model/text/pinyin')
      .then(({ chineseNameToPinyin }) => (speller.value = chineseNameToPinyin))
      .catch(() => {})
  }
  return speller.value?.(name) ?? ''
}
