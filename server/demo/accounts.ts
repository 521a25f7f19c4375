import { hashPassword } from '../passwords'
import { Credentials, newUser, Users, type User } from '../records/users'
import type { DemoContent } from '../services'

type DemoAccount = Partial<User> & { readonly id: number; readonly phone: string; readonly nickName: string }

/** One of each kind. Other demo content refers to them by id. */
export const demoAccounts = {
  parent: { id: 1001, phone: '13800010001', nickName: '林晓雯' },
  merchant: {
    id: 1002,
    phone: '13800010002',
    nickName: '启明语言中心',
    role: 'merchant',
    isInstitutionCsMerchant: true,
  },
  supervisor: { id: 1003, phone: '13800010003', nickName: '周敏', role: 'supervisor' },
  sportSupervisor: { id: 1004, phone: '13800010004', nickName: '陈志强', role: 'sport_supervisor' },
  admin: { id: 1005, phone: '13800010005', nickName: '何思远', role: 'admin' },
  agent: { id: 1006, phone: '13800010006', nickName: '客服小安', isCsAgent: true },
} satisfies Readonly<Record<string, DemoAccount>>

export const demoPassword = 'Tarnwell2026'

const fill: DemoContent = ({ db }) => {
  const passwordHash = hashPassword(demoPassword)
  for (const { id, ...user } of Object.values<DemoAccount>(demoAccounts)) {
    db.collection(Users).insert({ ...newUser(user), id })
    db.collection(Credentials).insert({ id, passwordHash, isDemo: true })
  }
}

export default fill
