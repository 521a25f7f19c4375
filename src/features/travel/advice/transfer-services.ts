/**
 * Describes the rides offered to and from the airport. PICKUP and DROPOFF share the Transfer
 * shape, so one view can draw either, with its own icon, colour and list of services.
 */
export interface TransferService {
  id: string
  title: string
  /**
   * Text for display, not an amount: it may hold a starting price, a price per person or only a
   * note that groups get a quote.
   */
  price: string
  desc: string
  tags: readonly string[]
  /**
   * Left out rather than set to false; in both lists only the private car has it.
   */
  hot?: boolean
}

interface Transfer {
  icon: string
  title: string
  subtitle: string
  color: string
  services: readonly TransferService[]
}

export const PICKUP: Transfer = {
  icon: '🛬',
  title: '接机服务',
  subtitle: '入境接机 · 落地无忧衔接',
  color: '#0d7377',
  services: [
    {
      id: 'pu_private_klia',
      title: 'KLIA 专车接机',
      price: 'RM 180 起',
      desc: '航班落地后中文司机举牌等候，直达吉隆坡市区或机构指定地址。',
      tags: ['中文司机', '举牌接机', '24h 可约'],
      hot: true,
    },
    {
      id: 'pu_shared_shuttle',
      title: '机场拼车接驳',
      price: 'RM 65 / 人',
      desc: '固定班次接驳至市区热门区域，适合独自出行、行李较少学员。',
      tags: ['经济实惠', '需提前预约'],
    },
    {
      id: 'pu_institution',
      title: '机构研学接机团',
      price: '按团报价',
      desc: '与机构开班日期同步，领队统一接机，直达校区或宿舍。',
      tags: ['研学专属', '成团出发'],
    },
  ],
}

/**
 * The ids begin with do_ where those of PICKUP begin with pu_, which keeps them distinct when both
 * lists are used together.
 */
export const DROPOFF: Transfer = {
  icon: '🛫',
  title: '送机服务',
  subtitle: '离境送机 · 准时抵达航站楼',
  color: '#1565c0',
  services: [
    {
      id: 'do_private_klia',
      title: 'KLIA 专车送机',
      price: 'RM 180 起',
      desc: '按航班时间提前出发，中文司机上门接驾，直达 KLIA1 / KLIA2 航站楼。',
      tags: ['中文司机', '上门接送'],
      hot: true,
    },
    {
      id: 'do_shared_shuttle',
      title: '市区拼车送机',
      price: 'RM 65 / 人',
      desc: '指定集合点上车，送往机场，请预留充足通关时间。',
      tags: ['经济实惠', '固定班次'],
    },
    {
      id: 'do_institution',
      title: '机构研学送机团',
      price: '按团报价',
      desc: '结业/结营日统一送机，领队协助值机与行李托运指引。',
      tags: ['研学专属', '成团出发'],
    },
  ],
}
