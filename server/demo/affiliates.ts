/** The demo promoter with a team, other applicants, and a ledger with entries in every state. */
import type { LooseRecord } from '@/base/fields'
import { DAY_MS, HOUR_MS } from '../core/limits'
import type { DemoContent } from '../core/services'
import { settleOrder } from '../enrollment/orders'
import { Orders } from '../enrollment/records'
import { bookSale, releaseObservedCommissions } from '../promotion/commissions'
import { AffiliateAgents, AffiliateAttributions, type AffiliateAgent } from '../promotion/records'
import { closeWithdrawal, openWithdrawal } from '../promotion/withdrawals'
import { demoAccounts } from './accounts'
import { familyUid } from './families'
import { demoOrder, school, stay } from './orders'

/**
 * Ties the team together: the master carries it as its own code, the members as `parentAgentCode`.
 */
export const demoAgentCode = 'TW8K26'

const fill: DemoContent = ({ db }) => {
  // `fields` is spread last and overrides the blanks. Without it an agent is an active master with
  // no code, so applicants must name their status.
  function agent(userUid: number, applyNote: string, fields: Partial<AffiliateAgent>) {
    const blank = { tier: 'master', status: 'active', agentCode: '', parentAgentCode: '', rejectReason: '' } as const
    return db
      .collection(AffiliateAgents)
      .insert({ ...blank, userUid, applyNote, createdAt: Date.now() - 90 * DAY_MS, ...fields })
  }
  const inTeam = { tier: 'sub', parentAgentCode: demoAgentCode } as const
  const master = agent(demoAccounts.promoter.id, '孩子在吉隆坡读过两个夏天，常有朋友来问学校。', {
    agentCode: demoAgentCode,
  })
  const sub = agent(familyUid('苏州阿姨'), '在苏州组织亲子读书会，有三百多个家庭。', { ...inTeam, agentCode: 'SZ5M73' })
  agent(familyUid('朵朵的夏天'), '写陪读日记两年了，想把去过的学校介绍给读者。', { ...inTeam, status: 'pending' })
  agent(familyUid('北方有佳木'), '在沈阳开少儿英语工作室，每年寒暑假带队游学。', { status: 'pending' })
  agent(familyUid('大鹏展翅'), '做东南亚亲子旅行定制。', { status: 'disabled', agentCode: 'DK4R92' })
  agent(familyUid('晚风'), '想试试。', { status: 'rejected', rejectReason: '请补充推广渠道的介绍' })

  const subCustomer = '西西弗妈'
  // The record's id is the customer's uid. Begun 25 days ago and ending in 65, the bond spans 90
  // days.
  db.collection(AffiliateAttributions).insert({
    id: familyUid(subCustomer),
    agentCode: sub.agentCode,
    source: 'mp-share',
    status: 'active',
    createdAt: Date.now() - 25 * DAY_MS,
    bindExpiresAt: Date.now() + 65 * DAY_MS,
  })

  // The order must be stored before its sale is booked, and the release follows each booking, so
  // that a withdrawal right after it finds the ledger up to date. The id is returned for a later
  // refund.
  function sale(seller: typeof master, buyer: string, product: LooseRecord, daysAgo: number): number {
    const order = db.collection(Orders).insert(demoOrder(familyUid(buyer), product, 'paid', daysAgo * DAY_MS))
    bookSale(db, order, seller)
    releaseObservedCommissions(db)
    return order.id
  }
  // `openWithdrawal` may give nothing by its type; reading the id would then throw, so a sale has
  // to come before each call.
  const withdraw = (promoter: typeof master) => openWithdrawal(db, promoter)!.id

  // From here the order of the lines shapes the ledger: a withdrawal can only draw on what was
  // booked above it.
  sale(master, '糯米团子妈', school(101), 60)
  sale(master, '糯米团子妈', stay('whole-rent', 523), 58)
  closeWithdrawal(db, withdraw(master), 'paid')
  // The inner call runs first, so the sale is booked before it is refunded.
  settleOrder(db, sale(master, '广州骑楼', school(103), 40), 'refund')
  sale(master, '广州骑楼', school(104), 30)
  closeWithdrawal(db, withdraw(master), 'rejected', '收款账户信息不全，请联系平台运营')
  sale(sub, subCustomer, school(105), 20)
  // Nothing closes this one, so it stays open.
  withdraw(sub)
  sale(master, 'Ananya', school(101), 2)
  // Still unpaid, hence inserted directly and not through `sale`, which would book it.
  db.collection(Orders).insert(demoOrder(familyUid(subCustomer), stay('share-room', 511), 'pending', 2 * HOUR_MS))
}

export default fill
