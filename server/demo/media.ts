/*
 * Holds the table of demo pictures, papers, clips and voices, and loads the files behind it into
 * the media store. One string does three jobs: it is a key of the table, the path of a file below
 * server/demo/media, and, with `demo/` in front, the key in the store. Other demo code gets its
 * references from `demoMediaRef`, which touches neither disk nor store, while the default export
 * does the loading. Both sides meet only in that shared string, so renaming an entry means
 * renaming its file and each use of the name as well. In each pair the Chinese text comes first
 * and the English second.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { MediaRef } from '@/base/media-ref'
import type { Texts } from '../core/problem'
import { projectDir } from '../core/project'
import type { DemoContent } from '../core/services'

/** What demo content can show, and what is to be seen or heard: places, people, papers, clips and voices. */
export const demoMedia = {
  'scenes/school-city-tower.svg': [
    '市中心的高层校区：玻璃教学楼带空中花园，老师领着孩子过斑马线',
    'City campus in a glass tower with sky gardens; a teacher leads children over the crossing',
  ],
  'scenes/school-villa-garden.svg': [
    '花园别墅校区：红瓦白墙，老师在鸡蛋花树下给孩子讲故事',
    'Villa school in a garden; a teacher reads to children under the frangipani tree',
  ],
  'scenes/school-colonial-arcade.svg': [
    '殖民风格老校舍的拱廊，阳光洒在花砖地上，孩子们去上课',
    'Sunlit arcade of a colonial school house with patterned tiles; children on their way to class',
  ],
  'scenes/school-glass-dusk.svg': [
    '傍晚的玻璃教学楼，灯光映在水池里，晚课正在进行',
    'Glass school building at dusk, its lights mirrored in the pool while evening classes run',
  ],
  'scenes/school-seaside.svg': [
    '海边校区：白色校舍面朝大海，孩子们在沙滩上上自然课',
    'Seaside school: white verandas facing the sea, a nature lesson on the sand',
  ],
  'scenes/school-shophouses.svg': [
    '彩色骑楼里的语言学校，孩子们牵着手走过街边',
    'Language school in a row of painted shophouses; children walk by hand in hand',
  ],
  'scenes/school-hillside.svg': [
    '山坡上的校园，晨雾里层层叠叠的白色教学楼和长台阶',
    'Hillside campus at sunrise: white terraces and a long stair above the mist',
  ],
  'scenes/school-courtyard.svg': [
    '四合院式校舍的中庭，大树下的课间时光',
    'School courtyard with a great tree, seen from the gallery during break',
  ],
  'scenes/school-campus-air.svg': [
    '鸟瞰国际学校：教学楼、跑道、泳池和绿地',
    'International school from the air: classrooms, running track, pool and lawns',
  ],
  'scenes/school-lake.svg': [
    '湖畔校区：清晨的尖顶校舍倒映在水面，红桥通向对岸',
    'Lakeside school at dawn: pointed roofs mirrored in the water, a red bridge across',
  ],
  'scenes/school-timber-house.svg': [
    '马来高脚木屋里的小学堂，老师在台阶上迎接孩子',
    'Little school in a Malay timber house on stilts; the teacher greets a child on the steps',
  ],
  'scenes/school-rain.svg': [
    '雨天放学，校门口撑开一把把彩色雨伞',
    'Home time in the rain: bright umbrellas at the school gate',
  ],
  'scenes/school-kindergarten.svg': [
    '彩虹门幼儿园，二楼滑梯直通草地',
    'Kindergarten with a rainbow door and a slide from the upper floor to the lawn',
  ],
  'scenes/school-clock-tower.svg': [
    '红砖钟楼校区，雨树下的草坪与金色午后',
    'Brick campus with a clock tower, framed by rain trees in late golden light',
  ],
  'scenes/lesson-circle-time.svg': [
    '圆圈时间：孩子们围坐在地毯上，听老师讲绘本',
    'Circle time: children around the rug while the teacher shows a picture book',
  ],
  'scenes/lesson-science.svg': [
    '科学角：戴着护目镜做小火山实验',
    'Science corner: goggles on, the little volcano erupts',
  ],
  'scenes/lesson-library.svg': [
    '学校图书馆：高高的书架、梯子和窗边阅读角',
    'School library: tall shelves, a ladder and a reading nook by the window',
  ],
  'scenes/lesson-music.svg': [
    '音乐课：老师弹琴，孩子们打鼓、弹尤克里里',
    'Music lesson: teacher at the piano, children with drum and ukulele',
  ],
  'scenes/lesson-lunch.svg': [
    '学校午餐：一起坐在长桌边吃饭聊天',
    'School lunch: eating and chatting together at the long table',
  ],
  'scenes/lesson-one-to-one.svg': [
    '一对一课：老师和孩子看着图卡说英语',
    'One-to-one lesson: teacher and child talk over picture cards',
  ],
  'scenes/lesson-graduation.svg': ['结业典礼：孩子们把学士帽抛向天空', 'Graduation day: caps fly into the sky'],
  'scenes/lesson-playground.svg': ['课间操场：滑梯、秋千和沙坑', 'Playground at break: slide, swing and sandpit'],
  'scenes/lesson-school-bus.svg': ['校车来了：孩子们排队上车', 'The school bus is here: children line up to get on'],
  'scenes/lesson-art.svg': [
    '美术课：孩子们一起画一条彩虹鲸鱼',
    'Art lesson: painting a rainbow whale on the big wall together',
  ],
  'scenes/home-studio.svg': [
    '单身公寓剖面：床、书桌、小厨房都在一间里',
    'Studio flat seen in a cutaway: bed, desk and kitchenette in one bright room',
  ],
  'scenes/home-family-flat.svg': [
    '家庭公寓客厅：一家人坐在沙发上，阳台外是城市',
    'Family flat: everyone on the sofa, the city beyond the balcony',
  ],
  'scenes/home-shared-room.svg': [
    '合住儿童房：上下铺、串灯和睡前故事',
    'Shared room: bunk beds, fairy lights and a bedtime story',
  ],
  'scenes/home-kitchen.svg': [
    '公寓厨房：爸爸炒菜，孩子在旁边帮忙',
    'Kitchen of the flat: father at the wok, child helping',
  ],
  'scenes/home-condo-pool.svg': [
    '公寓天台的无边泳池，远处是城市天际线',
    'Infinity pool on the condominium deck, the skyline beyond',
  ],
  'scenes/home-night-view.svg': [
    '夜里的窗边：妈妈和孩子一起看城市灯火',
    'By the window at night: mother and child watch the city lights',
  ],
  'scenes/sport-swimming.svg': [
    '游泳课：半水下视角，孩子扶着浮板踢水',
    'Swimming lesson, half under water: kicking with the board beside the coach',
  ],
  'scenes/sport-gymnastics.svg': ['艺术体操：女孩腾空跃起，彩带画出圆圈', 'Gymnastics: a leap with the ribbon'],
  'scenes/sport-badminton.svg': ['羽毛球课：跃起扣杀', 'Badminton: jumping for the smash'],
  'scenes/sport-climbing.svg': [
    '攀岩课：孩子爬上彩色岩壁，教练在下面保护',
    'Climbing: up the coloured wall while the coach holds the rope',
  ],
  'scenes/sport-football.svg': [
    '足球训练：傍晚的草地上追着球跑',
    'Football practice: chasing the ball in the evening light',
  ],
  'scenes/sport-fitness.svg': [
    '亲子健身：在阳光下的瑜伽垫上练平衡',
    'Family fitness: balancing on the mats in the morning sun',
  ],
  'scenes/trip-limestone-caves.svg': [
    '石灰岩洞与彩虹台阶，猴子坐在栏杆上',
    'Limestone caves above rainbow steps, monkeys on the rail',
  ],
  'scenes/trip-canopy-walk.svg': [
    '雨林树冠吊桥，犀鸟从头顶飞过',
    'Canopy walk through the rainforest, a hornbill overhead',
  ],
  'scenes/trip-towers-day.svg': [
    '双塔下的公园：喷泉、草地和午后野餐',
    'The twin towers from the park: fountain, lawn and a picnic',
  ],
  'scenes/trip-towers-night.svg': [
    '夜里的双塔：仰望灯光与喷泉表演',
    'The twin towers at night, seen from below with the fountain show',
  ],
  'scenes/trip-island.svg': ['海岛一日：小船、浮潜和白沙滩', 'Island day: a boat, snorkels and white sand'],
  'scenes/trip-tea-hills.svg': ['高原茶园：一行行茶树绕着山坡', 'Highland tea hills: rows of green round every slope'],
  'scenes/trip-old-town-river.svg': [
    '古城河边：彩色老屋、拱桥和游船',
    'Old town by the river: painted houses, an arched bridge and a boat',
  ],
  'scenes/life-durian-stall.svg': [
    '夜市榴莲摊：老板当场开果，一家人围着吃',
    'Durian stall at the night market: opened fresh for the whole family',
  ],
  'scenes/life-seafood.svg': ['碎冰上的鲜鱼和大虾', 'Fresh fish and prawns on crushed ice'],
  'scenes/life-vegetables.svg': ['一木箱高原蔬菜', 'A crate of vegetables from the highlands'],
  'scenes/life-nyonya-cakes.svg': ['芭蕉叶上的娘惹糕点', 'Nyonya cakes on a banana leaf'],
  'scenes/life-market.svg': [
    '早市水果摊：山竹、芒果、红毛丹堆成小山',
    'Morning market: mangoes, mangosteens and rambutans in bright heaps',
  ],
  'scenes/life-clinic.svg': [
    '社区诊所：医生给抱着小熊的孩子听诊',
    'Neighbourhood clinic: the doctor listens to a child with a teddy bear',
  ],
  'scenes/life-airport-transfer.svg': [
    '机场接送：司机举着爱心牌，面包车在门口等',
    'Airport transfer: the driver waves a heart sign beside the van',
  ],
  'scenes/life-moving-in.svg': [
    '搬家日：满地纸箱，孩子坐在箱子里当船长',
    'Moving day: boxes everywhere and a captain in one of them',
  ],
  'people/teacher-01.svg': ['英国女教师，四十多岁，红褐色短发', 'Teacher from Britain, in her forties, auburn bob'],
  'people/teacher-02.svg': [
    '马来西亚马来族女教师，三十多岁，戴玫瑰色头巾',
    'Malay teacher from Malaysia, in her thirties, rose headscarf',
  ],
  'people/teacher-03.svg': [
    '马来西亚华人女教师，二十多岁，齐刘海和圆框眼镜',
    'Malaysian Chinese teacher, in her twenties, fringe and round glasses',
  ],
  'people/teacher-04.svg': [
    '马来西亚印度裔男教师，四十多岁，有小胡子',
    'Malaysian Indian teacher, in his forties, moustache',
  ],
  'people/teacher-05.svg': [
    '尼日利亚裔英国女教师，三十多岁，蓬松卷发',
    'British-Nigerian teacher, in her thirties, natural curls',
  ],
  'people/teacher-06.svg': [
    '爱尔兰男教师，三十多岁，姜黄色胡须',
    'Teacher from Ireland, in his thirties, ginger beard',
  ],
  'people/teacher-07.svg': [
    '南非男教师，六十多岁，白发和半框眼镜',
    'Teacher from South Africa, in his sixties, white hair and reading glasses',
  ],
  'people/teacher-08.svg': [
    '菲律宾女教师，二十多岁，马尾辫',
    'Teacher from the Philippines, in her twenties, ponytail',
  ],
  'people/teacher-09.svg': [
    '澳大利亚女教师，六十多岁，银色短发',
    'Teacher from Australia, in her sixties, silver hair',
  ],
  'people/teacher-10.svg': [
    '马来西亚锡克族男教师，三十多岁，戴橙色头巾',
    'Malaysian Sikh teacher, in his thirties, saffron turban',
  ],
  'people/teacher-11.svg': [
    '加拿大非裔男教师，三十多岁，短发短须',
    'Black teacher from Canada, in his thirties, short beard',
  ],
  'people/teacher-12.svg': [
    '荷兰女教师，二十多岁，金色麻花辫',
    'Teacher from the Netherlands, in her twenties, blond plait',
  ],
  'people/teacher-13.svg': [
    '印度女教师，五十多岁，低发髻，穿纱丽',
    'Teacher from India, in her fifties, low bun and sari',
  ],
  'people/teacher-14.svg': [
    '马来西亚马来族男教师，五十多岁，戴宋谷帽，穿蜡染衬衫',
    'Malay teacher from Malaysia, in his fifties, songkok and batik shirt',
  ],
  'people/parent-01.svg': ['中国妈妈，三十多岁，中分直发', 'Chinese mother, in her thirties, straight hair'],
  'people/parent-02.svg': [
    '中国妈妈，三十岁出头，棕色卷发，条纹上衣',
    'Chinese mother, about thirty, brown waves and a striped top',
  ],
  'people/parent-03.svg': [
    '中国妈妈，四十多岁，丸子头和方框眼镜',
    'Chinese mother, in her forties, topknot and square glasses',
  ],
  'people/parent-04.svg': ['中国妈妈，三十多岁，戴草帽度假', 'Chinese mother, in her thirties, in a straw hat'],
  'people/parent-05.svg': [
    '中国爸爸，三十多岁，短发，蓝色 POLO 衫',
    'Chinese father, in his thirties, short hair and a blue polo shirt',
  ],
  'people/parent-06.svg': [
    '中国爸爸，四十多岁，戴眼镜，灰色开衫',
    'Chinese father, in his forties, glasses and a grey cardigan',
  ],
  'people/parent-07.svg': [
    '中国爸爸，三十多岁，戴棒球帽，背双肩包',
    'Chinese father, in his thirties, cap and rucksack',
  ],
  'people/parent-08.svg': [
    '中国爸爸，快五十岁，两鬓斑白，亚麻衬衫',
    'Chinese father, in his late forties, greying, linen shirt',
  ],
  'people/agent-01.svg': ['女客服，戴耳机，齐肩卷发', 'Service agent with a headset, wavy bob'],
  'people/agent-02.svg': ['女客服，戴耳机和浅蓝头巾', 'Service agent with a headset over a light blue headscarf'],
  'people/agent-03.svg': ['男客服，戴耳机，白衬衫和工牌', 'Service agent with a headset, white shirt and name card'],
  'people/agent-04.svg': ['男客服，戴耳机和圆框眼镜', 'Service agent with a headset and round glasses'],
  'people/child-01.svg': ['六岁女孩，双马尾，缺一颗门牙', 'Girl of six, pigtails and a missing tooth'],
  'people/child-02.svg': ['七岁男孩，一撮翘起的头发，条纹衫', 'Boy of seven, a tuft of hair and a striped shirt'],
  'people/child-03.svg': ['九岁女孩，短发，发带和眼镜', 'Girl of nine, bob, hairband and glasses'],
  'people/child-04.svg': ['十一岁男孩，橙色连帽衫', 'Boy of eleven, orange hoodie'],
  'papers/textbook-01.svg': [
    '自然拼读课本《Pip & Palm》第 1 级，枝头小鸟',
    'Phonics textbook "Pip & Palm", level 1, a bird on a branch',
  ],
  'papers/textbook-02.svg': [
    '分级读本《Boots & Rain》第 2 级，雨伞和雨靴',
    'Graded reader "Boots & Rain", level 2, umbrella and rain boots',
  ],
  'papers/textbook-03.svg': [
    '英语课本《Gecko Steps》第 3 级，爬台阶的壁虎',
    'English course "Gecko Steps", level 3, a gecko on the stairs',
  ],
  'papers/textbook-04.svg': [
    '故事读本《Kite Weather》第 4 级，三只风筝',
    'Story book "Kite Weather", level 4, three kites',
  ],
  'papers/textbook-05.svg': [
    '英语课本《Salt & Sail》第 5 级，帆船',
    'English course "Salt & Sail", level 5, a sailing boat',
  ],
  'papers/textbook-06.svg': [
    '语法课本《Moth & Lamp》第 6 级，灯下飞蛾',
    'Grammar book "Moth & Lamp", level 6, a moth under a lamp',
  ],
  'papers/textbook-07.svg': [
    '写作课本《Nine Hills》第 5 级，九重山丘',
    'Writing course "Nine Hills", level 5, nine ranges of hills',
  ],
  'papers/textbook-08.svg': [
    '口语课本《Teacup Talk》第 3 级，茶杯和对话气泡',
    'Speaking course "Teacup Talk", level 3, a teacup and speech bubbles',
  ],
  'papers/timetable-01.svg': [
    '中文课程表：少儿班 6–9 岁，钉在软木板上',
    'Timetable in Chinese: kids aged 6 to 9, on a pinboard',
  ],
  'papers/timetable-02.svg': [
    '英文课程表：少儿班 6–9 岁，与 timetable-01 内容相同',
    'Timetable in English: kids aged 6 to 9, the same lessons as timetable-01',
  ],
  'papers/timetable-03.svg': [
    '中文课程表：青少年班 10–14 岁，夹在写字板上',
    'Timetable in Chinese: teens aged 10 to 14, on a clipboard',
  ],
  'papers/timetable-04.svg': [
    '英文课程表：青少年班 10–14 岁，与 timetable-03 内容相同',
    'Timetable in English: teens aged 10 to 14, the same lessons as timetable-03',
  ],
  'papers/certificate-01.svg': [
    '木框里的学校荣誉证书（虚构）：Open Door School',
    'School award in a wooden frame (invented): Open Door School',
  ],
  'papers/certificate-02.svg': [
    '金色细框里的教师教学实习证书（虚构）',
    'Teacher’s certificate of classroom practice in a thin brass frame (invented)',
  ],
  'papers/certificate-03.svg': [
    '白框里的中文结业证书（虚构）',
    'Chinese certificate of completion in a white frame (invented)',
  ],
  'papers/certificate-04.svg': ['儿童阅读奖状：阅读之星（虚构）', 'Children’s reading award: Reading Star (invented)'],
  'papers/passport-01.svg': [
    '护照资料页样本：虚构国家，成人，印有 SPECIMEN',
    'Specimen passport photo page: invented country, adult, marked SPECIMEN',
  ],
  'papers/passport-02.svg': [
    '摊开的儿童护照样本：虚构国家，印有 SPECIMEN',
    'Specimen of an open child’s passport: invented country, marked SPECIMEN',
  ],
  'clips/school-tour.mp4': ['校园参观：花园、圆圈课、图书馆', 'School tour: garden, circle time, library'],
  'clips/campus-day.mp4': [
    '校园的一天：海边校区、科学角、操场',
    'A day on campus: seaside school, science corner, playground',
  ],
  'clips/swimming-class.mp4': ['游泳课', 'Swimming class'],
  'clips/family-trip.mp4': ['周末家庭出游', 'A family weekend'],
  'voices/teacher-sarah.m4a': ['老师自我介绍', 'A teacher introduces herself'],
  'voices/teacher-daniel.m4a': ['老师自我介绍', 'A teacher introduces himself'],
  'voices/teacher-aisyah.m4a': ['老师自我介绍', 'A teacher introduces herself'],
  'voices/parent-question.m4a': ['家长语音提问', 'A parent asks by voice'],
  'voices/parent-thanks.m4a': ['家长语音道谢', 'A parent says thanks by voice'],
  'voices/review-voice.m4a': ['语音评价', 'A spoken review'],
} as const satisfies Readonly<Record<string, Texts>>

/**
 * The union of the literal paths in the table, so a misspelled name in a call such as
 * `demoMediaRef('scenes/school-lak.svg')` does not compile. This works because the table is
 * declared with `as const satisfies`: the values are checked to be `Texts`, yet the keys stay
 * literal. With a plain `Record<string, Texts>` annotation, `keyof` would widen to string and
 * accept any path. A name put together at run time has no such check, so it has to be looked up in
 * `demoMedia` before it is cast to this type, as `mediaOf` in reviews/read.ts does.
 */
export type DemoMediaName = keyof typeof demoMedia

/**
 * Months count from zero in `Date.UTC`, so the 0 is January, and the result is in milliseconds at
 * midnight UTC whatever the time zone of the machine. It is a constant rather than the present
 * time so that two references to one name are equal in both fields, also after a restart. With
 * `Date.now()` here, the references would carry a new `updatedAt` at each start although the
 * picture had not changed. Replacing a file under the same name leaves this value as it is.
 */
const MADE_AT = Date.UTC(2026, 0, 1)

/** What a record keeps of it: `coverRef: demoMediaRef('scenes/school-lake.svg')`. */
export function demoMediaRef(name: DemoMediaName): MediaRef {
  // The prefix has to be the same as in `fill` below, because that is the only link between a
  // reference and the stored bytes. For 'scenes/school-lake.svg' both give
  // 'demo/scenes/school-lake.svg'. If one of them changed alone, records would keep keys under
  // which this code stores nothing. Nothing is looked up here, so references can be made before
  // the store is filled, and the order in which the demo parts run does not matter for making
  // them.
  return { key: `demo/${name}`, updatedAt: MADE_AT }
}

/**
 * Needs only the media store and writes no database records; the references end up in the records
 * of other demo parts, which call `demoMediaRef` themselves. It works synchronously from start to
 * end. A file that is in the table but not on disk makes `readFileSync` throw, and the entries
 * after it are then not loaded, so a new entry and its file belong in the same change.
 */
const fill: DemoContent = ({ media }) => {
  // The table decides what is loaded, not the folder: a file lying in server/demo/media without an
  // entry here is passed over. The keys are plain paths and not whole numbers, so they come in the
  // order in which they are written. `for...in` gives `name` as a plain string, which is enough
  // here because it is used only to build a key and a path.
  for (const name in demoMedia) {
    // No encoding is passed, so `readFileSync` returns the raw bytes. That matters for the clips
    // and voices, since reading an mp4 or m4a file as text would damage it. The path starts from
    // `projectDir` and so does not depend on the directory the server was started in. The store
    // key is built with a template and not with `join`, because `join` uses the separator of the
    // platform and the key has to keep its forward slashes to match `demoMediaRef`. Each file is
    // held in memory as a whole while it is put, which is worth knowing before adding a long clip.
    media.put(`demo/${name}`, readFileSync(join(projectDir, 'server/demo/media', name)))
  }
}

/**
 * Importing this module for `demoMedia` or `demoMediaRef` reads no media files; that happens only
 * when this function is called. So tests and other demo parts can use the names and descriptions
 * without a store.
 */
export default fill
