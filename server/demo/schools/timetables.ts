import type { ScheduleRow, ScheduleWeekday } from '../../../src/model/schedule-rows'

type Row = Partial<ScheduleRow>

const every = (time: string, activity: string, activityEn: string, sharedDays?: ScheduleWeekday[]): Row => ({
  time,
  activity,
  activityEn,
  sharedDays,
})

export const timetables = {
  /** A whole day of language and play. */
  youngDay: [
    every('09:00-10:00', '拼读和晨间故事', 'Phonics and story'),
    every('10:00-10:45', '口语游戏', 'Speaking games'),
    every('11:00-12:00', '动手做，说出来', 'Make it and say it'),
    every('12:00-13:00', '午餐和午休', 'Lunch and rest'),
    every('13:00-14:30', '美术、音乐、小实验', 'Art, music, science'),
  ],
  youngMorning: [
    every('09:00-09:50', '圆圈时间与拼读', 'Circle time and phonics'),
    every('10:00-10:50', '绘本阅读', 'Picture books'),
    every('11:10-12:00', '唱歌、表演和手工', 'Songs, plays and crafts'),
  ],
  youngAfternoon: [
    every('14:00-14:50', '听说课', 'Listening and speaking'),
    every('15:00-15:50', '分级阅读', 'Graded reading'),
    every('16:00-16:45', '作业辅导', 'Homework club', [1, 2, 3, 4]),
  ],
  teenDay: [
    every('09:00-10:30', '综合英语', 'General English'),
    every('10:45-12:15', '阅读与写作', 'Reading and writing'),
    every('12:15-13:15', '午餐', 'Lunch'),
    every('13:15-14:45', '项目与演讲', 'Projects and presentations', [1, 3, 5]),
  ],
  teenEvening: [
    every('17:00-18:20', '语法和写作', 'Grammar and writing', [1, 3]),
    every('17:00-18:20', '口语与辩论', 'Speaking and debate', [2, 4]),
  ],
  adultMorning: [
    every('09:30-11:00', '实用口语', 'Everyday speaking'),
    every('11:15-12:45', '听力与词汇', 'Listening and vocabulary', [1, 2, 3, 4]),
  ],
  adultEvening: [every('19:00-20:30', '小组口语课', 'Speaking in small groups', [1, 3])],
  camp: [
    every('09:00-12:00', '英语课', 'English lessons'),
    every('12:00-13:30', '午餐和休息', 'Lunch and rest'),
    {
      time: '13:30-16:30',
      sharedDays: [],
      dayActivities: { 1: '游泳 Swimming', 2: '徒步 Hike', 3: '球类 Ball games', 4: '厨艺 Cooking', 5: '演出 Show' },
    },
    every('16:30-17:00', '写今天的日记', 'Diary of the day'),
  ],
} satisfies Readonly<Record<string, readonly Row[]>>
