/** The children whom families see in the seats of a class. */
import type { ClassStudent } from '@/model/classes/class-students'

const pupils = `
  陈思齐 Chen Siqi f 中国 | 李沐阳 Li Muyang m 中国 | 金瑞妍 Kim Seoyeon f 韩国 | 王梓萱 Wang Zixuan f 中国
  黄俊杰 Wong Jun Jie m 马来西亚 | 佐藤悠真 Sato Yuma m 日本 | 周予安 Zhou Yu'an f 中国 | 阿伊莎 Aisha Rahman f 马来西亚
  赵一诺 Zhao Yinuo f 中国 | 朴志浩 Park Jiho m 韩国 | 林家乐 Lim Jia Le m 马来西亚 | 许知远 Xu Zhiyuan m 中国
  法里斯 Faris Al Harbi m 沙特阿拉伯 | 吴语桐 Wu Yutong f 中国 | 阮明英 Nguyen Minh Anh f 越南 | 何嘉树 He Jiashu m 中国
  田中美羽 Tanaka Miu f 日本 | 孙若溪 Sun Ruoxi f 中国 | 陈凯文 Kevin Tan m 新加坡 | 蒋牧之 Jiang Muzhi m 中国
  普特丽 Putri Lestari f 印度尼西亚 | 沈星辰 Shen Xingchen m 中国 | 崔允儿 Choi Yuna f 韩国 | 罗以宁 Luo Yining f 中国
  素琳娜 Siriporn Chai f 泰国 | 杜景行 Du Jingxing m 中国 | 哈立德 Khalid Nasser m 阿联酋 | 方可心 Fang Kexin f 中国
  刘承宇 Liu Chengyu m 中国 | 张雨桐 Chong Yu Tong f 马来西亚 | 谢安然 Xie Anran f 中国 | 米格尔 Miguel Santos m 菲律宾
  唐子墨 Tang Zimo m 中国 | 高桥葵 Takahashi Aoi f 日本 | 曹令仪 Cao Lingyi f 中国 | 拉吉 Raj Kumar m 马来西亚
  宋听澜 Song Tinglan f 中国 | 尹道贤 Yoon Dohyun m 韩国 | 彭乐山 Peng Leshan m 中国 | 娜迪亚 Nadia Yusof f 马来西亚
  董小满 Dong Xiaoman f 中国 | 程北辰 Cheng Beichen m 中国 | 丹尼尔 Daniel Lee m 新加坡 | 袁初夏 Yuan Chuxia f 中国
`
  .split(/[|\n]/)
  .flatMap(line => {
    const [, nameZh = '', nameEn = '', gender, nationality = ''] = /^\s*(\S+) (.+) ([fm]) (\S+)\s*$/.exec(line) ?? []
    if (!nameZh) return []
    return { nameZh, nameEn, nationality, gender: gender === 'f' ? ('female' as const) : ('male' as const) }
  })

/** So many of them from one place of the list on, of the ages of the class: in a class for families, every other adult. */
export function pupilsFrom(start: number, count: number, minAge: number, maxAge: number): Partial<ClassStudent>[] {
  const isForFamilies = minAge < 13 && maxAge > 25
  const ageSpan = (isForFamilies ? 12 : maxAge) - minAge + 1
  return Array.from({ length: count }, (_, index) => ({
    ...pupils[(start + index) % pupils.length],
    age: String(isForFamilies && index % 2 ? 34 + ((start + index) % 12) : minAge + ((start + 2 * index) % ageSpan)),
    // Every fourth family keeps the name to itself.
    showName: index % 4 !== 3,
  }))
}
