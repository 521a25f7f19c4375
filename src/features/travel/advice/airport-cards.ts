/**
 * Fixed advice for the flight and the arrival, as cards of an introduction, tips and pitfalls. The
 * texts are Chinese literals that don't pass through the locale lookup, so they read the same in
 * every language setting.
 */
interface AirportGuideCard {
  id: string
  icon: string
  title: string
  image: string
  intro: string
  tips: readonly string[]
  /**
   * The texts carry their own ❌, so whatever draws them needs no mark of its own.
   */
  pitfalls: readonly string[]
}

/**
 * The order follows the trip: preparing, landing, immigration, then baggage and the ride into
 * town. Limits and times stand inside the sentences, and some subjects occur twice: MDAC is named
 * in both arrival_kl and immigration, so a changed rule has to be looked for in all cards.
 */
export const AIRPORT_GUIDE_CARDS: readonly AirportGuideCard[] = [
  {
    id: 'departure_cn',
    icon: '✈️',
    title: '国内出发准备',
    image: '/static/travel/departure.svg',
    intro: '国际航班建议提前 3 小时到机场，带孩子值机、安检都会慢一些；随团出行按领队通知集合。',
    tips: [
      '全家的护照、行程单和住宿订单放进同一个随身文件袋，再给孩子带一件机上穿的外套。',
      '随身液体每瓶容量不超过 100 毫升，装进透明密封袋；大瓶的请托运。',
      '充电宝只能随身带，选 100Wh 以内、标识清晰的；有国内航段的还要有 3C 标识。',
    ],
    pitfalls: [
      '❌ 把充电宝、备用锂电池或打火机放进托运行李。',
      '❌ 登机牌姓名与护照拼音不一致：出票后就逐字核对，有误尽早联系航空公司。',
    ],
  },
  {
    id: 'arrival_kl',
    icon: '🛬',
    title: '抵达吉隆坡 KLIA',
    image: '/static/travel/arrival.svg',
    intro:
      'T1（KLIA1）和 T2（KLIA2）相距较远，先告诉接机人你在哪一座。入境前连上机场 Wi-Fi，方便打开资料。马来西亚与北京没有时差。',
    tips: [
      '下机后跟着 Arrival / Ketibaan（到达）指示牌走，排队前先带孩子去洗手间。',
      '提前拿出护照、MDAC 确认信息和英文住宿地址。',
      '机场有本地电话卡柜台，凭护照办理，当场试好网络再离开。',
    ],
    pitfalls: [
      '❌ 排错入境队伍：认准外国护照通道；带孩子能否走自助通道，先问工作人员。',
      '❌ 住宿地址只存在手机里：打印一份，没电、没网时也能出示。',
    ],
  },
  {
    id: 'immigration',
    icon: '🛂',
    title: '入境检查要点',
    image: '/static/travel/immigration.svg',
    intro: '出发前填好 MDAC 电子入境卡（抵达前 3 天内可提交），孩子也要各填一份，并保存确认邮件和确认码。',
    tips: [
      '被问到来访目的、住哪里、住多久时，简短如实回答，与订单和返程机票一致。',
      '携带大额现金须向海关申报；限额以两国海关最新规定为准，拿不准就走申报通道。',
      '备好机构的邀请函或课程证明；所报课程是否需要学生准证，出发前向机构确认。',
    ],
    pitfalls: [
      '❌ 漏填 MDAC，或填错护照号、抵达日期：提交前对照护照再看一遍。',
      '❌ 随手带肉制品、新鲜水果入境：这类食品受检疫限制，孩子没吃完的也别带下飞机。',
    ],
  },
  {
    id: 'baggage',
    icon: '🧳',
    title: '取行李与交通',
    image: '/static/travel/baggage.svg',
    intro: '取完行李，按指示前往接机区或机场快线 KLIA Ekspres；高峰时段出租车可能要排队。',
    tips: [
      '核对行李牌号码；行李没到或有破损，离开行李厅前到柜台登记。',
      '乘车到市区通常要 1 至 1.5 小时，给孩子备好水和晕车用品。',
      '深夜抵达请提前约好接机，落地就联系接机人，尽量不要独自临时找车。',
    ],
    pitfalls: [
      '❌ 跟主动揽客的司机走：请用官方柜台或叫车软件，上车前核对车牌。',
      '❌ 拿错外观相似的箱子：出发前系上醒目的行李带。',
    ],
  },
]
