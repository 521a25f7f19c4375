/*
 * Holds the sample timetables that class plans choose by key. Rows are listed by time of day, and
 * classOf hands the chosen array as it is to the normalizer of the enrollment settings, so classes
 * with the same key start from the same row objects.
 */
import type { ScheduleRow, ScheduleWeekday } from '@/model/classes/schedule-rows'

/**
 * Partial, because rows fill different fields: most have one activity in two languages, while
 * exams has a text for each day and no shared activity.
 */
type Row = Partial<ScheduleRow>

/**
 * Without sharedDays the field stays undefined, which is not the same as the empty list that exams
 * sets beside its dayActivities.
 */
const every = (time: string, activity: string, activityEn: string, sharedDays?: ScheduleWeekday[]): Row => ({
  time,
  activity,
  activityEn,
  sharedDays,
})

/**
 * The keys are the values that a class plan accepts as its timetable, since satisfies checks the
 * rows without widening the type; renaming one breaks the plans that use it at compile time. Two
 * rows may share a time if their days differ: in writing, 14:00-15:15 is one activity on days 1
 * and 3 and another on 2 and 4.
 */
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
    every('13:15-14:45', '项目课', 'Projects', [1, 3, 5]),
  ],
  writing: [
    every('14:00-15:15', '写短文', 'Writing', [1, 3]),
    every('14:00-15:15', '朗读讨论', 'Reading', [2, 4]),
    every('15:30-16:30', '批改与誊写', 'Corrections and fair copies', [1, 2, 3, 4]),
  ],
  // What happens on a single day has one text for both languages.
  exams: [{ time: '17:00-18:20', sharedDays: [], dayActivities: { 1: 'KET', 2: 'PET', 3: 'KET', 4: 'PET' } }],
  reading: [every('14:30-15:30', '静读、讨论、写读书卡', 'Read, talk, write', [2, 3, 4, 5])],
  bookClub: [every('17:00-18:15', '读书会', 'Book club', [3, 5])],
  nature: [
    every('08:30-11:30', '出门观察', 'Out to look'),
    every('11:30-13:00', '午餐', 'Lunch'),
    every('13:00-14:30', '写下来，画出来', 'Writing and drawing'),
  ],
  kitchen: [
    every('10:30-11:15', '读菜谱、列清单', 'Recipes and lists'),
    every('11:15-12:45', '一起做饭', 'Cooking together'),
  ],
  teenEvening: [
    every('17:00-18:20', '语法写作', 'Grammar', [1, 3]),
    every('17:00-18:20', '口语辩论', 'Debate', [2, 4]),
  ],
  adultMorning: [
    every('09:30-11:00', '实用口语', 'Everyday speaking'),
    every('11:15-12:45', '听力与词汇', 'Listening and vocabulary', [1, 2, 3, 4]),
  ],
  adultEvening: [every('19:00-20:30', '口语小组', 'Speaking', [1, 3])],
  camp: [
    every('09:00-12:00', '英语课', 'English lessons'),
    every('12:00-13:30', '午餐和休息', 'Lunch and rest'),
    every('13:30-16:30', '游泳、球类、徒步，轮着来', 'Swimming, games and hikes in turn'),
    every('16:30-17:00', '写今天的日记', 'Diary of the day'),
  ],
} satisfies Readonly<Record<string, readonly Row[]>>
