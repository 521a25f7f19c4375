import type { MessageFamily } from '../family'

/** The home tab: shortcut cards, search, exchange rate, sections and school cards. */
export const home = {
  defaultLocation: ['吉隆坡', 'Kuala Lumpur'],
  cefrAssessment: ['英语分级评测', 'CEFR Test'],
  cefrCardTip: ['分级评测 · 创建家庭档案', 'Free level test · profiles & family'],
  travelCardTip: ['行前攻略与实用清单', 'Pre-trip tips & checklist'],
  travelGuide: ['出行指南', 'Travel Guide'],
  accRate: ['汇率', 'Rate'],
  accMdac: ['入境卡', 'MDAC'],
  accCefr: ['评测', 'Test'],
  accTravel: ['攻略', 'Guide'],

  searchPlaceholder: ['搜索 英语 住宿 运动 旅游 项目', 'Search English, Stay, Sport, Travel…'],
  searchPlaceholderShort: ['搜索项目', 'Search…'],

  searchAll: ['查找全部板块', 'Search all sections'],
  searchLooking: ['正在查找全部板块…', 'Searching all sections…'],
  searchMissed: ['全部板块都没有匹配的内容', 'No matches in any section'],
  searchMore: ['查找其他板块', 'Search other sections'],
  searchNoMore: ['其他板块没有匹配的内容', 'No matches in other sections'],

  exchangeRate: ['实时汇率', 'Exchange Rate'],
  rateLoading: ['汇率加载中…', 'Loading rate…'],
  rateUnavailable: ['汇率暂不可用', 'Rate unavailable'],
  rateLine: ['1马币≈{rate}人民币', '1 MYR ≈ {rate} CNY'],

  mdac: ['入境卡', 'Arrival Card'],
  mdacSub: ['马来西亚', 'MDAC'],
  mdacTipPrefix: ['拍照识别', 'Scan & Fill within '],
  mdacTipHighlight: ['30秒', '30s'],
  mdacTipSuffix: ['速填', ''],

  recommended: ['推荐', 'Featured'],
  campusSceneTitle: ['校区实景', 'Introduction'],
  campusVideoChar1: ['视', 'Vi'],
  campusVideoChar2: ['频', 'deo'],
  campusVideoPillCompact: ['视频 校区实景', 'Intro Video'],
  institutionCsEnabled: ['本机构客服', 'Academy Support'],

  loadMore: ['加载更多', 'Load more'],
  loadAll: ['已加载全部', 'All loaded'],
  emptyFiltered: ['暂无匹配机构，试试其他筛选条件', 'No matches. Try other filters.'],
  emptyList: ['暂无语言机构数据', 'No language schools yet'],

  sortSmart: ['智能排序', 'Smart Sort'],
  sortRating: ['好评优先', 'Top Rated'],
  sortPriceAsc: ['价格优先', 'By Price'],
  sortPriceDesc: ['高价优先', 'Highest Price'],
  sortHot: ['热门推荐', 'Popular'],

  hubEnglishInst: ['语言机构', 'Language Academies'],
  hubIntlSchool: ['国际学校', 'International Schools'],
  hubShareRoom: ['拼房', 'Shared Room'],
  hubWholeRent: ['整租', 'Whole Unit'],
  hubFitness: ['1对1私教', '1-on-1 Coach'],
  hubSwim: ['体适能', 'Physical Fitness'],
  hubHalfday: ['自由行', 'Free & Easy'],
  hubWeekend: ['一日游', 'Day Trip'],
  hubFreshGroup: ['生鲜团购', 'Fresh Group Buy'],
  hubLocalService: ['本地服务', 'Local Services'],

  reviewCount: ['{n}条评论', '{n} reviews'],
  newlyListed: ['新入驻', 'New'],

  matchTitle: ['智能匹配', 'Smart Match'],
  matchSubQuick: ['选好时长和年龄，快速找到合适的机构', 'Pick a duration and age to find a school fast'],
  matchSubPrecise: ['按你的条件精准匹配', 'Matched to what you need'],
  collapseFilter: ['收起筛选', 'Hide filters'],
  selectDuration: ['选择时长', 'Select duration'],
  selectAge: ['选择年龄', 'Select age'],

  locating: ['定位中…', 'Locating…'],
  locationFailed: ['定位失败，境外定位即将开通', 'Location failed. Overseas location coming soon.'],
  scanResultTitle: ['扫码结果', 'Scan Result'],
  pendingUpdate: ['待更新', 'Updating'],

  ageKids: ['儿童', 'Kids'],
  ageTeens: ['青少年', 'Teens'],
  ageAdult: ['成人', 'Adults'],
  dur12: ['1-2周', '1–2 weeks'],
  dur34: ['3-4周', '3–4 weeks'],
  dur1m: ['1个月以上', 'Over 1 month'],

  cny: ['人民币', 'CNY'],
  myr: ['马币', 'MYR'],
  amountPlaceholder: ['输入金额', 'Enter amount'],
  guideOpenFailed: ['无法打开出行指南', 'Cannot open travel guide'],

  backToTop: ['回到顶部', 'Back to top'],
  opening: ['正在打开…', 'Opening…'],
  zhCn: ['🌐英文', '🌐zh-CN'],
  noMatches: ['暂无匹配内容', 'No matches'],
  nothingHereYet: ['暂无内容', 'Nothing here yet'],
  checkYourNetwork: ['请检查网络', 'Check your network'],
  itDidNotOpenPlease: ['打开失败，请从首页再进', 'It did not open. Please try again from the home page.'],
} satisfies MessageFamily
