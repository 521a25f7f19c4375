/** The wording of result comments. They are Chinese in both languages of the app, and are stored with the result. */
import type { CefrScoreTier, CefrTimeTier } from '../grades'
import type { CefrSectionKey } from '../sections'

/** One text for everybody, or one for each tone. */
export type TonedText = string | readonly [child: string, adult: string]

export const overallCommentBank: Record<CefrScoreTier, Record<CefrTimeTier, TonedText>> = {
  weak: {
    fast: [
      '孩子答题很快，敢于尝试，不怕出错。接下来可以把这股劲头用在准确率上：听、读、写每天各练一点，进步会很明显。',
      '你答题很快，也敢于尝试。接下来不妨把精力放在准确率上：听、读、写每天各练一点，进步会很明显。',
    ],
    normal: [
      '孩子的英语基础还在搭建中，这很正常。能完整做完评测、找到努力的方向，就是很重要的第一步。',
      '你的英语基础还在搭建中，这很正常。完成评测、找到努力的方向，就是很重要的第一步。',
    ],
    overtime: [
      '孩子一直坚持到了最后一题，这份耐心很可贵。这套题对孩子来说可能略难，建议拆成小块练习，先建立信心，再提高速度。',
      '你一直坚持到了最后一题，这份耐心很可贵。这套题目前可能略难，建议拆成小块练习，先建立信心，再提高速度。',
    ],
  },
  pass: {
    fast: [
      '孩子答题效率很高，已经达到本年龄段的基本水平。保持现在的节奏，再补一补薄弱的板块，就能更上一层楼。',
      '你答题效率很高，已经达到本阶段的基本水平。保持现在的节奏，再补一补薄弱的板块，就能更上一层楼。',
    ],
    normal: [
      '孩子稳稳地达到了标准，平时的练习正在见效。建议每周固定安排听、说、读、写四项练习，也别忘了多夸夸孩子。',
      '你稳稳地达到了标准，平时的练习正在见效。建议每周固定安排听、说、读、写四项练习，把状态保持下去。',
    ],
    overtime: [
      '孩子认真完成了全部题目，也达到了标准。平时可以加一些限时的小练习，让反应更快、更熟练。',
      '你认真完成了全部题目，也达到了标准。平时可以加一些限时练习，让反应更快、更熟练。',
    ],
  },
  good: {
    fast: [
      '孩子答得又快又稳，整体表现很出色。可以试试难一点的绘本和读物，让孩子一直保持新鲜感。',
      '你答得又快又稳，整体表现很出色。可以挑战难一点的阅读材料，让学习一直保持新鲜感。',
    ],
    normal: [
      '孩子整体表现良好，在同龄孩子中处于中上水平。建议继续多读多听，再加一些说和写的练习，并及时给孩子反馈。',
      '你的整体表现良好。建议继续多读多听，再加一些说和写的练习，并请老师或同伴给你反馈。',
    ],
    overtime: [
      '孩子的成绩很扎实，只是用时稍长。可以通过限时小游戏，在保持正确率的同时慢慢提速。',
      '你的成绩很扎实，只是用时稍长。可以通过限时训练，在保持正确率的同时逐步提速。',
    ],
  },
}

type SectionTexts = Record<'praise' | 'improve' | 'action', TonedText>

export const sectionFeedbackBank: Record<CefrSectionKey, Record<'high' | 'mid' | 'low', SectionTexts>> = {
  listening: {
    high: {
      praise: '听得很准，能很快抓住关键词。',
      improve: '下一步可以挑战更长的句子和更自然的语速。',
      action: ['每天陪孩子听 10 分钟英文故事，听完请孩子讲一讲。', '每天听 10 分钟原速音频，听完用一两句话复述。'],
    },
    mid: {
      praise: '常见的单词大多能听出来。',
      improve: '语速变快、出现连读或生词时容易丢分。',
      action: ['每天陪孩子听 10 分钟，把没听清的地方再听 3 遍。', '每天精听 10 分钟，把没听清的地方再听 3 遍。'],
    },
    low: {
      praise: '认真做完了听力部分，这份努力值得肯定。',
      improve: '现在最需要的是把单词的声音和意思对应起来。',
      action: ['每天和孩子玩 5 分钟“听单词、指图片”的游戏。', '每天选 5 个常用词，边听边看释义，每个听 3 遍。'],
    },
  },
  speaking: {
    high: {
      praise: '发音清楚，开口很自信。',
      improve: '下一步可以从单词过渡到完整的句子，注意语调。',
      action: ['每天和孩子用英语聊 3 句话，轮流提问和回答。', '每天跟读 5 个句子，录下来和原音对比。'],
    },
    mid: {
      praise: '愿意开口，不少单词读得很到位。',
      improve: '个别音和个别单词还读得不够准。',
      action: ['每天陪孩子跟读 5 个单词，每个 3 遍，比比谁读得像。', '每天跟读 5 个读不准的单词，每个 3 遍。'],
    },
    low: {
      praise: '坚持完成了口语部分，已经迈出了第一步。',
      improve: '现在最需要的是多模仿、多开口，先不怕读错。',
      action: ['每天和孩子玩 5 分钟“小鹦鹉”游戏，听一个词学一个词。', '每天大声跟读 5 分钟，从最常用的单词开始。'],
    },
  },
  reading: {
    high: {
      praise: '认词又快又准，理解得很到位。',
      improve: '下一步可以读更长的内容，试着根据上下文猜词。',
      action: ['每天和孩子共读 1 本分级绘本，读完问 2 个小问题。', '每天读 1 篇短文，并用一句话概括大意。'],
    },
    mid: {
      praise: '认识不少常见单词，能读懂大意。',
      improve: '容易忽略细节，相近的单词还会看混。',
      action: ['每天陪孩子指读 10 分钟，一起圈出关键词。', '每天阅读 10 分钟，标出关键词后再核对细节。'],
    },
    low: {
      praise: '耐心做完了阅读部分，态度很认真。',
      improve: '现在最需要的是积累一看就认识的常用词。',
      action: ['每天和孩子用 5 张单词卡玩图文配对。', '每天认 5 个常用词，第二天先复习再学新词。'],
    },
  },
  writing: {
    high: {
      praise: '拼写很扎实，字母顺序记得很牢。',
      improve: '下一步可以用学过的单词写出完整的句子。',
      action: ['每天陪孩子用新单词写 2 句话，再配一幅小画。', '每天用新单词写 3 句话，写完检查拼写和标点。'],
    },
    mid: {
      praise: '已经记住了不少单词的写法。',
      improve: '个别字母和拼写还容易记混。',
      action: ['每天和孩子玩 5 个单词的补字母游戏，错词再写 3 遍。', '每天听写 5 个单词，错词再写 3 遍。'],
    },
    low: {
      praise: '坚持做完了写作部分，很不容易。',
      improve: '现在最需要的是熟悉字母和发音之间的关系。',
      action: ['每天陪孩子用字母卡拼 3 个单词，边拼边读。', '每天拼写 3 个常用词，边读边写，每个 3 遍。'],
    },
  },
}

/** Where every question was skipped there is nothing to judge, and no effort to praise. */
export const SKIPPED_SECTION: Record<'praise' | 'improve', TonedText> = {
  praise: '这部分先看了看题型，下次可以从前几题试起。',
  improve: ['这部分都跳过了，还看不出孩子的水平。', '这部分都跳过了，还看不出你的水平。'],
}
export const SKIPPED_TEST: Record<'body' | 'praise' | 'childTip', TonedText> = {
  body: [
    '这次的题目都跳过了，还看不出孩子的英语水平。找个轻松的时间，陪孩子从听力开始再试一次。',
    '这次的题目都跳过了，还看不出你的英语水平。找个轻松的时间，从听力开始再试一次。',
  ],
  praise: '已经看过了各个板块的题型，下次就可以放心作答。',
  childTip: '下次试着答一答吧，答错了也没关系！',
}

export const PRAISES: Record<CefrScoreTier | 'excellent', TonedText> = {
  excellent: ['成绩非常优秀，请一定好好表扬孩子！', '恭喜你，取得了非常优秀的成绩！'],
  good: '多项能力都在稳步提升，请继续保持每天接触英语的好习惯！',
  pass: '已经达到本阶段的基本水平，再多一点有针对性的练习会更好！',
  weak: '完成评测本身就是收获，找到薄弱点，一小步一小步练起来！',
}

export const CLOSING_TIPS: Record<'keepGoing' | 'practise', TonedText> = {
  keepGoing: [
    '你的听、说、读、写都在进步，真棒！每天都来和英语做朋友吧！',
    '你的听、说、读、写都在进步，请把每天学一点的习惯保持下去。',
  ],
  practise: [
    '你已经很努力啦！每天和爸爸妈妈、老师一起听一听、读一读、认认单词、拼一拼，会越来越棒！',
    '你已经很努力了。每天听一点、朗读一点、记几个单词、练练拼写，进步会看得见。',
  ],
}
