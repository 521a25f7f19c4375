/*
 * Sample school records at different degrees of completeness, from a name with one picture to a
 * full profile with a class and a teacher. Each is a plain constant, built once when the module
 * loads. The spread helpers fill groups of fields: gallery gives the picture lists, opening the
 * calendar and business hours. No record has a field for its own state, so whoever stores one must
 * set that separately.
 */
import type { InstitutionRecord } from '@/model/institution/institution'
import { opening } from './calendar'
import { classes, tuition } from './classes'
import { gallery, scene } from './pictures'
import { teachers } from './teachers'

/** Just begun: a name, a picture and half a sentence. */
export const draftSchool: InstitutionRecord = {
  name: 'Qiming Lakeside Campus',
  nameZh: '启明湖滨校区',
  region: '赛城',
  homeImages: [scene('lesson-graduation')],
  intro: '启明的第二个校区，预计明年开放，',
}

/**
 * The one class seats two pupils from index 30 of the shared list, aged 5 and 7: 5 + 30 % 6 and 5
 * + 32 % 6. It has no tuition of its own, so the school's table applies. The quarter to five in
 * both intros is the end of the last youngAfternoon row, 16:45; change them together.
 */
export const submittedSchool: InstitutionRecord = {
  name: 'Saffron Tree English',
  nameZh: '红花树英语',
  phone: '+60 3-0155 2126',
  region: '八打灵再也',
  address: '40 Jalan Bunga Api, 46100 Petaling Jaya',
  operatingYears: '2023',
  homeSlogan: '爷爷奶奶接送也放心的小学堂',
  homeSloganEn: 'A small school that grandparents trust',
  homeImages: [scene('school-villa-garden')],
  intro: '两层小楼，楼下上课，楼上是老师的家。每天下午四点三刻放学，家长晚到也不收费。',
  introEn:
    'Lessons downstairs, and the teacher lives upstairs. School ends at a quarter to five, and nobody minds if you are late.',
  courses: '少儿下午班。',
  introImages: [scene('school-villa-garden')],
  classMinCount: 3,
  classMaxCount: 8,
  ...gallery({ 相册: ['school-villa-garden', 'lesson-art'] }),
  ...opening({ hours: ['13:00', '17:30'] }),
  tuitionTable: tuition('RM', { 1: 390, 4: 1440 }),
  registrationFee: 'RM 50',
  enrollmentConfig: classes({
    juniors: {
      names: ['少儿下午班', 'Afternoon Juniors'],
      ages: [5, 10],
      size: [3, 8],
      pupils: [2, 30],
      timetable: 'youngAfternoon',
    },
  }),
  showTeachers: true,
  teachers: teachers({
    names: ['拉维·钱德兰', 'Ravi Chandran'],
    from: 'MYS',
    portrait: 'teacher-04-green',
    years: '13年',
    certificates: ['TESOL'],
    specialty: ['少儿综合英语', 'Young learners'],
    achievements: [
      '在私立小学教了十年，去年自己开班。',
      'Ten years at a private primary school before he opened his own.',
    ],
    slogan: ['今天开心，明天还想来', 'Happy today, back tomorrow'],
  }),
}

/**
 * Without a call to opening, this record has no business hours or calendar; the Wednesday evenings
 * stand in the intro alone.
 */
export const rejectedSchool: InstitutionRecord = {
  name: 'Kopi Corner Conversation Club',
  nameZh: '咖啡角会话俱乐部',
  phone: '+60 3-0155 2127',
  region: '吉隆坡孟沙',
  address: 'Jalan Biji Kopi, Bangsar, 59000 Kuala Lumpur',
  homeSlogan: '喝咖啡学英语，加微信送试听',
  homeImages: [scene('lesson-lunch')],
  intro: '成人口语俱乐部，每周三晚。扫码加群，前十名半价！',
  ...gallery({ 相册: ['lesson-lunch'] }),
  tuitionTable: tuition('RM', { 4: 399 }),
}

/**
 * The closure is told in the texts alone. With no intakes, closed or special days, opening yields
 * a calendar that is not enabled, and Monday to Friday hours.
 */
export const offlineSchool: InstitutionRecord = {
  name: 'Monsoon English Academy',
  nameZh: '季风英语学院',
  phone: '+60 9-015 5228',
  region: '槟城',
  address: '88 Jalan Angin Barat, 10350 Penang',
  operatingYears: '2012',
  homeSlogan: '雨季停课，旱季见',
  homeSloganEn: 'Closed for the rains',
  homeImages: [scene('school-rain')],
  intro: '校舍翻修，暂停招生，明年旱季重新开放。',
  introEn: 'The house is being repaired. We open again in the dry season.',
  ...gallery({ 相册: ['school-rain'] }),
  ...opening({ hours: ['09:00', '17:00'] }),
  tuitionTable: tuition('RM', { 1: 500, 4: 1850 }),
}

export const deletedSchool: InstitutionRecord = {
  name: 'Old Mill English',
  nameZh: '老磨坊英语',
  region: '怡保',
  homeImages: [scene('school-courtyard')],
  intro: '已与钟楼英语书院合并。',
}
