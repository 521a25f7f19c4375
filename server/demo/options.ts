/*
 * Writes the regions and tags to choose from, once for the institutions and once for the modules
 * of the hub. The lists are given as pairs of Chinese and English, which `options` turns into
 * records. `regions` is shared by both writes, so a change to it shows in each module.
 */
import type { BilingualOption } from '@/model/institution/options'
import type { DemoContent } from '../core/services'
import { HubOptions, InstitutionOptions } from '../institutions/option-library-records'

/**
 * The Chinese name doubles as the key: ['槟城', 'Penang'] becomes key '槟城', zh '槟城', en 'Penang'. So
 * Chinese names must differ within one list, and rewording one changes its key too, while the
 * English text can be corrected freely.
 */
const options = (...names: readonly (readonly [zh: string, en: string])[]): BilingualOption[] =>
  names.map(([zh, en]) => ({ key: zh, zh, en }))

/**
 * The order counts, because sport takes only the first eight, from the twin towers to Penang. A
 * region put in before Penang would push Penang out of sport; one added at the end leaves sport as
 * it is.
 */
const regions = options(
  ['吉隆坡KLCC双子塔', 'KLCC Twin Towers, Kuala Lumpur'],
  ['吉隆坡满家乐', 'Mont Kiara, Kuala Lumpur'],
  ['吉隆坡孟沙', 'Bangsar, Kuala Lumpur'],
  ['吉隆坡蕉赖', 'Cheras, Kuala Lumpur'],
  ['八打灵再也', 'Petaling Jaya'],
  ['梳邦再也', 'Subang Jaya'],
  ['赛城', 'Cyberjaya'],
  ['槟城', 'Penang'],
  ['怡保', 'Ipoh'],
  ['浮罗交怡', 'Langkawi'],
  ['马六甲', 'Melaka'],
  ['新山', 'Johor Bahru'],
  ['亚庇', 'Kota Kinabalu'],
  ['古晋', 'Kuching'],
)

/** The first four are also given out by themselves, where reviews praise what they stand for. */
const praised = [
  { zh: '老师耐心', en: 'Patient teachers', dimension: 'teachers' },
  { zh: '教材扎实', en: 'Solid course', dimension: 'materials' },
  { zh: '同学友善', en: 'Friendly classes', dimension: 'students' },
  { zh: '环境舒适', en: 'Lovely place', dimension: 'environment' },
] as const

/**
 * Both writes replace no single entries but hand over complete lists, so an option to be offered
 * has to stand in the list of its own module.
 */
const fill: DemoContent = ({ db }) => {
  // Only the four praised tags carry a `dimension` and the `auto` fields, here with a ratio of 0.6
  // and a minimum of 5 rated. The tags from `options` have just a key and two names. The key is
  // set by hand for the four because they do not pass through `options`, and it follows the same
  // rule.
  db.write(InstitutionOptions, {
    regionOptions: regions,
    homeSloganTagOptions: [
      ...praised.map(tag => ({ key: tag.zh, ...tag, autoEnabled: true, autoMinRatio: 0.6, autoMinRated: 5 })),
      ...options(
        ['小班教学', 'Small classes'],
        ['外教授课', 'Native speakers'],
        ['双语沟通', 'Bilingual staff'],
        ['一对一', 'One to one'],
        ['考试辅导', 'Exam courses'],
        ['冬夏令营', 'Holiday camps'],
        ['陪读友好', 'Parents welcome'],
        ['含午餐', 'Lunch included'],
        ['接送到家', 'School bus'],
        ['校园安全', 'Safe campus'],
        ['海边校区', 'By the sea'],
        ['近轻轨', 'Near the train'],
      ),
    ],
  })
  // Tags are separate for each module even where the wording is close: 近地铁 under stay and 近轻轨
  // among the institutions are different keys with the same English text.
  db.write(HubOptions, {
    english: {
      regionOptions: regions,
      homeSloganTagOptions: options(['英式', 'British'], ['美式', 'American']),
    },
    stay: {
      regionOptions: regions,
      homeSloganTagOptions: options(
        ['近地铁', 'Near the train'],
        ['含水电', 'Bills included'],
        ['女生房', 'Women only'],
        ['男生房', 'Men only'],
        ['可短租', 'Short stays'],
        ['拎包入住', 'Ready to live in'],
        ['家具齐全', 'Furnished'],
        ['停车位', 'Parking'],
        ['泳池公寓', 'Pool'],
        ['近学校', 'Near schools'],
      ),
    },
    sport: {
      regionOptions: regions.slice(0, 8),
      homeSloganTagOptions: options(
        ['体能+球类', 'Fitness and balls'],
        ['小班带练', 'Small groups'],
        ['全英文', 'All in English'],
        ['室内恒温', 'Indoors'],
        ['含护具', 'Gear included'],
        ['可试课', 'Free trial'],
        ['专业教练', 'Certified coach'],
        ['私教', 'Private coach'],
        ['小班', 'Small group'],
        ['体态矫正', 'Posture'],
      ),
    },
    travel: {
      regionOptions: regions,
      homeSloganTagOptions: options(
        ['市区观光', 'City sights'],
        ['美食', 'Food'],
        ['亲子', 'With children'],
        ['摄影', 'Photography'],
        ['中文导览', 'Chinese guide'],
        ['海岛', 'Island'],
        ['雨林', 'Rainforest'],
        ['露营', 'Camping'],
        ['浮潜', 'Snorkelling'],
        ['周末出发', 'At weekends'],
      ),
    },
    life: {
      regionOptions: regions,
      homeSloganTagOptions: options(
        ['猫山王', 'Musang King'],
        ['限时抢购', 'Limited time'],
        ['拼团', 'Group deal'],
        ['当日采摘', 'Picked today'],
        ['KLCC配送', 'KLCC delivery'],
        ['家政', 'Housekeeping'],
        ['维修', 'Repairs'],
        ['跑腿', 'Errands'],
        ['搬家', 'Moving'],
        ['上门', 'At your home'],
      ),
    },
  })
}

export default fill
