import type { Texts } from '../core/problem'

/** The reviews, the follow-up and the reply that wait in the demo content. */
export const SAMPLE_TEXTS = {
  ordering: [
    '第二周就敢自己点餐了。老师每天发课堂视频，接送很准时，班里还有三个同龄孩子。',
    'In the second week she dared to order her own meal. The teacher sends a video every day, the bus is on time, and three children in the class are her age.',
  ],
  crowded: [
    '教室有点挤，午休没有地方躺。老师不错，希望能换个大一点的房间。',
    'The room is a bit crowded and there is nowhere to lie down at noon. The teacher is good; I hope they find a bigger room.',
  ],
  friends: [
    '孩子第一周就交到了朋友，校车从没迟到过。',
    'Our son made friends in the first week, and the school bus was never late.',
  ],
  hermitCrab: [
    '昨天退潮，孩子捡到一只寄居蟹，给它写了一封道歉信才放回去。',
    'At low tide yesterday my child found a hermit crab, and wrote it an apology before putting it back.',
  ],
  library: [
    '今天第一次去书院，女儿借了三本书，路上就读完一本。',
    'Our first visit today. My daughter borrowed three books and finished one on the way home.',
  ],
  carPark: [
    '学校新开了停车场，周末也能停，接送方便多了。',
    'The school has a new car park, open at weekends too. Picking up is much easier.',
  ],
  englishBreaks: [
    '谢谢提醒！从这个月起，课间有外教带游戏，全程说英语。',
    'Thank you for telling us! Since this month a teacher leads games at break, all in English.',
  ],
} as const satisfies Record<string, Texts>
