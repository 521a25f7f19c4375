/*
 * Holds the demo's sport items in two groups, both ending as hub plans. Classes in the swim group
 * are written in a short form, and fitnessClass spreads that form over the many text fields of the
 * class content. Private lessons in the fitness group are written as plans directly, since their
 * content needs no conversion. Each item's id is its key in the table, and the pictures stay scene
 * names at the top level of a plan.
 */
import type { SwimContent } from '@/model/hub/sports-class'
import type { Texts } from '../../core/problem'
import { paper, scene, type Scene } from '../schools/pictures'
import type { HubPlan, HubPlans } from './plan'

/**
 * The short form of a class. Numbers stay numbers here, and fitnessClass turns prices and class
 * sizes into the strings that the content wants.
 */
interface FitnessClass {
  readonly title: Texts
  readonly className: Texts
  readonly pictures: readonly Scene[]
  readonly region: string
  /**
   * Youngest and oldest, in that order. Both may be the same, as in class 535 with 6 and 6.
   */
  readonly ages: readonly [number, number]
  /**
   * Fewest and most children in a class, smaller number first; nothing here checks or swaps them.
   */
  readonly size: readonly [number, number]
  /** In RM: before, now, and for how many sessions a week over how many weeks. */
  readonly price: readonly [before: number | null, now: number, perWeek: number, weeks: number]
  /**
   * These end up in the content as homeSloganTags, not as tags of the plan.
   */
  readonly tags: readonly string[]
  /** Time, days (1 is Monday) and what happens then. */
  readonly schedule: readonly (readonly [time: string, days: readonly number[], activity: string])[]
  readonly place: string
  readonly isRecommended?: true
  /**
   * Content fields that the short form has no place for, such as fees or gallery labels. They are
   * applied last, so a field given here replaces the one worked out from the rest.
   */
  readonly more?: Partial<SwimContent>
}

/**
 * Everything specific to the class goes into content, and only the title, pictures, region and
 * recommendation stay outside it. Text pairs are split into their first and second language.
 */
function fitnessClass(plan: FitnessClass): HubPlan {
  // The position alone tells these four apart. For class 531, 1099, 899, 4 and 4 become the
  // earlier price, the present price, the weekly sessions and the weeks; no total is worked out.
  const [before, now, perWeek, weeks] = plan.price
  // The first picture goes to homeImages and the others to introImages. Class 531 thus shows
  // swimming at home and fitness in the introduction, while 533, with a single picture, has an
  // empty introImages.
  const [cover, ...more] = plan.pictures
  // A class without an earlier price, such as 534, gets an empty string there, because
  // String(null) would store the word "null". The place fills both venueLocation and address. A
  // schedule row such as 16:00-17:00 on days 1 and 3 becomes one object that keeps both days
  // together in sharedDays. When `more` is missing, spreading it adds nothing.
  const content = {
    className: plan.className[0],
    classNameEn: plan.className[1],
    ageMin: plan.ages[0],
    ageMax: plan.ages[1],
    classMinCount: String(plan.size[0]),
    classMaxCount: String(plan.size[1]),
    priceOriginalRm: before === null ? '' : String(before),
    priceCurrentRm: String(now),
    priceWeeklySessions: String(perWeek),
    priceTotalWeeks: String(weeks),
    homeSloganTags: [...plan.tags],
    venueLocation: plan.place,
    address: plan.place,
    homeImages: cover ? [scene(cover)] : [],
    introImages: more.map(scene),
    courseSchedule: plan.schedule.map(([time, sharedDays, activity]) => ({ time, sharedDays, activity })),
    ...plan.more,
  }
  // The pictures go on whole, cover included, because itemOf picks its own cover from them.
  // Subtitle, price and tags are not passed, so the stored item gets empty ones.
  const { title, pictures, region, isRecommended } = plan
  // The cast means that the compiler does not compare these fields with the content type of a hub
  // item, so a renamed field must be followed up here by hand.
  return { title, pictures, region, isRecommended, content: content as HubPlan['content'] }
}

/**
 * The outer keys are hub kinds and the inner ones item ids. Ids should be unique across all kinds,
 * since the items share one collection, and they also set the sort order: 531 gives 31.
 */
export const sport: HubPlans = {
  swim: {
    531: fitnessClass({
      title: ['小海豚体适能', 'Little Dolphin Fitness'],
      className: ['体能加游泳班', 'Fitness and swimming'],
      pictures: ['sport-swimming', 'sport-fitness'],
      region: '吉隆坡KLCC双子塔',
      ages: [5, 9],
      size: [4, 8],
      price: [1099, 899, 4, 4],
      tags: ['小班带练', '全英文', '专业教练', '可试课'],
      schedule: [
        ['16:00-17:00', [1, 3], '体能和协调 Fitness'],
        ['16:00-17:15', [2, 4], '游泳 Swimming'],
      ],
      place: 'Residensi Kembar Pool, Level 7',
      isRecommended: true,
      more: {
        galleryLabels: ['泳池Pool', '体能馆Gym'],
        operatingYears: '8年',
        registrationFee: 'RM 50',
        certTags: [{ label: '儿童水上安全认证', labelEn: 'Water Safety for Children', img: paper('certificate-02') }],
      },
    }),
    532: fitnessClass({
      title: ['跳跳虎球类营', 'Bouncing Tiger Ball Club'],
      className: ['篮球足球混合班', 'Basketball and football'],
      pictures: ['sport-football', 'lesson-playground'],
      region: '吉隆坡满家乐',
      ages: [6, 12],
      size: [8, 12],
      price: [960, 780, 3, 4],
      tags: ['体能+球类', '全英文', '含护具'],
      schedule: [['17:00-18:15', [1, 3, 5], '体能热身和球类 Ball games']],
      place: 'Taman Bukit Teduh Courts',
      isRecommended: true,
      more: { operatingYears: '10年' },
    }),
    533: fitnessClass({
      title: ['彩带体操馆', 'Ribbon Gymnastics Hall'],
      className: ['艺术体操基础班', 'Gymnastics for beginners'],
      pictures: ['sport-gymnastics'],
      region: '吉隆坡孟沙',
      ages: [4, 10],
      size: [5, 10],
      price: [1280, 1080, 3, 6],
      tags: ['室内恒温', '专业教练', '小班带练'],
      schedule: [
        ['15:30-16:30', [2, 4], '柔韧和平衡 Balance'],
        ['10:00-11:30', [6], '器械和表演 Apparatus'],
      ],
      place: 'Lorong Kenari Sports Hall, Level 2',
      more: { registrationFee: 'RM 80', bookFee: '免费' },
    }),
    534: fitnessClass({
      title: ['飞羽少儿羽毛球', 'Feather Badminton for Kids'],
      className: ['羽毛球启蒙班', 'First badminton'],
      pictures: ['sport-badminton'],
      region: '八打灵再也',
      ages: [7, 14],
      size: [4, 6],
      price: [null, 520, 2, 4],
      tags: ['含护具', '小班带练'],
      schedule: [['19:00-20:30', [2, 5], '步法和对打 Footwork']],
      place: 'Dewan Bulu Tangkis, Petaling Jaya',
    }),
    535: fitnessClass({
      title: ['岩羊攀爬俱乐部', 'Mountain Goat Climbers'],
      className: ['儿童攀岩班', 'Climbing for children'],
      pictures: ['sport-climbing'],
      region: '梳邦再也',
      ages: [6, 6],
      size: [3, 6],
      price: [699, 599, 2, 4],
      tags: ['室内恒温', '含护具', '可试课'],
      schedule: [['16:30-18:00', [3, 6], '攀爬和绳结 Climbing']],
      place: 'Dewan Panjat, Subang Jaya',
    }),
  },

  fitness: {
    541: {
      title: ['阿明教练一对一游泳', 'One to one swimming with Coach Ming'],
      subtitle: '怕水的孩子专治',
      pictures: ['sport-swimming'],
      price: 'RM 120/节起',
      region: '吉隆坡KLCC双子塔',
      tags: ['私教'],
      isRecommended: true,
      content: {
        level: '零基础至进阶',
        coach: '黄明辉',
        coachTitle: '国家队退役选手，救生员执照',
        schedule: '每天 7:00–10:00、16:00–20:00',
        venue: '学员公寓泳池',
        sessionDuration: '60 分钟',
        suitableFor: '四岁以上',
        packageNote: '十节 RM 1,080；提前六小时可改时间。',
        intro: '第一节课只玩水。平均八节课能游二十五米，怕水的孩子会慢一点，也都学会了。',
      },
    },
    542: {
      title: ['妈妈的恢复训练', 'Getting strong again, for mothers'],
      subtitle: '孩子上课的一小时，留给自己',
      pictures: ['sport-fitness'],
      price: 'RM 95/节起',
      region: '吉隆坡满家乐',
      tags: ['私教', '体态矫正'],
      isRecommended: true,
      content: {
        level: '初级',
        coach: '努尔·伊曼',
        coachTitle: '产后康复教练',
        schedule: '周一至周五 9:00–12:00',
        venue: 'Mont Kiara 女子工作室',
        sessionDuration: '50 分钟',
        suitableFor: '久坐、肩颈不适、产后半年以上',
        packageNote: '两人同行每人减 RM 20。',
        intro: '先做十分钟体态评估，再决定练什么。工作室只接待女士，有儿童角。',
        features: ['中英文都能沟通', '可带孩子'],
      },
    },
    543: {
      title: ['少年篮球私教', 'Basketball, one to one'],
      subtitle: '为校队选拔做准备',
      pictures: ['lesson-playground'],
      price: 'RM 110/节起',
      region: '八打灵再也',
      tags: ['私教', '小班'],
      content: {
        level: '中级',
        coach: '达里尔·陈',
        coachTitle: '前职业后卫',
        schedule: '周二、周四傍晚，周六上午',
        venue: 'Section 17 室外球场',
        sessionDuration: '75 分钟',
        suitableFor: '十至十七岁',
        packageNote: '可拼两人，每人 RM 70。',
        intro: '每节课拍一段视频，课后发回慢动作讲解。',
      },
    },
    544: {
      title: ['瑜伽与呼吸', 'Yoga and breathing'],
      subtitle: '公园清晨课，雨天改室内',
      pictures: ['sport-fitness', 'trip-towers-day'],
      price: 'RM 80/节起',
      region: '吉隆坡KLCC双子塔',
      tags: ['私教', '体态矫正'],
      content: {
        level: '所有级别',
        coach: '拉克希米',
        coachTitle: '二十年教龄',
        schedule: '每天 7:00',
        venue: '双塔公园草坪',
        sessionDuration: '60 分钟',
        suitableFor: '十二岁以上，老人也可以',
        intro: '带一条毛巾和一瓶水就行，垫子老师准备。',
      },
    },
    545: {
      title: ['槟城亲子攀岩私教', 'Climbing for parent and child, Penang'],
      pictures: ['sport-climbing'],
      subtitle: '你保护我，我保护你',
      price: 'RM 180/节',
      region: '槟城',
      tags: ['私教'],
      content: {
        level: '入门',
        coach: '郭家伟',
        coachTitle: '攀岩定线员',
        schedule: '周末全天，平日预约',
        venue: '室内岩馆',
        sessionDuration: '90 分钟',
        suitableFor: '六岁以上',
        packageNote: '两人一节，含鞋和安全带。',
        intro: '第一次一起爬上顶的家庭，岩馆会把照片贴上墙。',
      },
    },
  },
}
