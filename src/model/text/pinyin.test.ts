/*
 * Pins down both readings of a character: by surname in `chineseNameToPinyin`, by table alone in
 * `toPinyin`.
 */
import { expect, test } from 'vitest'
import { chineseNameToPinyin, toPinyin } from './pinyin'

// 欧阳 has only two characters, so it splits after the first; 张Ann has four, so two go to the
// surname.
test.for([
  ['张三丰', 'ZHANG · SANFENG'],
  [' 王 ', 'WANG'],
  ['长孙无忌', 'ZHANGSUN · WUJI'],
  ['欧阳修', 'OUYANG · XIU'],
  ['欧阳', 'OU · YANG'],
  ['陈玥', 'CHEN · YUE'],
  ['王珺瑶', 'WANG · JUNYAO'],
  ['曾𬀩', 'ZENG · WEI'],
  ['单解', 'SHAN · JIE'],
  ['李\u{2EBF0}', ''],
  ['吕略', 'LYU · LYUE'],
  ['买买提·艾力', 'MAIMAITI · AILI'],
  ['单　小明', 'SHAN · XIAOMING'],
  ['张Ann', 'ZHANGA · NN'],
  ['Ann', ''],
])('the name %s is written "%s"', ([name, written]) => {
  expect(chineseNameToPinyin(name)).toBe(written)
})

// The surname readings don't apply here: 曾 gives "ceng", not "ZENG".
test('characters with several readings keep the one that stored names were made with', () => {
  expect(toPinyin('曾单解朴区仇查缪长乐盖覃都重种行朝藏薄便翟尉沈嗯')).toBe(
    'ceng dan jie pu qu chou cha miu chang le gai qin dou zhong zhong xing chao cang bao bian zhai wei shen ng',
  )
})
