import { expect, test } from 'vitest'
import { chineseNameToPinyin, toPinyin } from './pinyin'

test.for([
  ['张三丰', 'ZHANG · SANFENG'],
  [' 王 ', 'WANG'],
  ['长孙无忌', 'ZHANGSUN · WUJI'],
  ['欧阳明', 'OU · YANGMING'],
  ['单于', 'DAN · YU'],
  ['吕略', 'LYU · LYUE'],
  ['张Ann', 'ZHANGA · NN'],
  ['Ann', ''],
])('the name %s is written "%s"', ([name, written]) => {
  expect(chineseNameToPinyin(name)).toBe(written)
})

test('characters with several readings keep the one that stored names were made with', () => {
  expect(toPinyin('曾单解朴区仇查缪长乐盖覃都重种行朝藏薄便翟尉沈嗯')).toBe(
    'ceng dan jie pu qu chou cha miu chang le gai qin dou zhong zhong xing chao cang bao bian zhai wei shen ng',
  )
})
