import { DAY_MS } from '../core/limits'
import type { DemoContent } from '../core/services'
import { AffiliateAgents } from '../promotion/records'
import { demoAccounts } from './accounts'

export const demoAgentCode = 'TW8K26'

const fill: DemoContent = ({ db }) => {
  db.collection(AffiliateAgents).insert({
    userUid: demoAccounts.promoter.id,
    tier: 'master',
    status: 'active',
    agentCode: demoAgentCode,
    parentAgentCode: '',
    applyNote: '孩子在吉隆坡读过两个夏天，常有朋友来问学校。',
    rejectReason: '',
    createdAt: Date.now() - 90 * DAY_MS,
  })
}

export default fill
