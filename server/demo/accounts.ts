/*
 * Fills the demo with its accounts and with all that one family has stored about itself. The two
 * tables are plain constants, so other demo content can take an id from them without asking the
 * database. The fill merges them, makes a user of each entry and adds a credential with the shared
 * password, except for one account. After that it gives the parent two outside identities, a
 * passport and a filled-in family record, all tied to the same id. Times are counted back from the
 * moment of loading or filling, so the demo does not age.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { emptyFamilyInfo, FamilyInfos, GuardianPassports } from '../account/family-info-records'
import { hashPassword } from '../account/passwords'
import { Credentials, Identities, newUser, Users, type User } from '../account/records'
import { DAY_MS } from '../core/limits'
import { projectDir } from '../core/project'
import type { DemoContent } from '../core/services'
import { demoMediaRef } from './media'

/**
 * Just these three fields are required; `newUser` is handed whatever else an entry names. The
 * tables use `satisfies` with this type, which checks each entry and still keeps the exact keys
 * for `demoAccounts.parent.id`.
 */
type DemoAccount = Partial<User> & { readonly id: number; readonly phone: string; readonly nickName: string }

/** One of each kind. Other demo content refers to them by id. */
export const demoAccounts = {
  parent: {
    id: 1001,
    phone: '13800010001',
    nickName: '林晓雯',
    email: 'lin.xiaowen@example.com',
    avatarUrl: demoMediaRef('people/parent-01.svg'),
  },
  merchant: {
    id: 1002,
    phone: '13800010002',
    nickName: '启明语言中心',
    role: 'merchant',
    isInstitutionCsMerchant: true,
  },
  supervisor: {
    id: 1003,
    phone: '13800010003',
    nickName: '周敏',
    role: 'supervisor',
    avatarUrl: demoMediaRef('people/parent-03.svg'),
  },
  sportSupervisor: {
    id: 1004,
    phone: '13800010004',
    nickName: '陈志强',
    role: 'sport_supervisor',
    avatarUrl: demoMediaRef('people/parent-05.svg'),
  },
  admin: {
    id: 1005,
    phone: '13800010005',
    nickName: '何思远',
    role: 'admin',
    avatarUrl: demoMediaRef('people/parent-06.svg'),
  },
  agent: {
    id: 1006,
    phone: '13800010006',
    nickName: '客服小安',
    isCsAgent: true,
    avatarUrl: demoMediaRef('people/agent-01.svg'),
  },
  promoter: {
    id: 1007,
    phone: '13800010007',
    nickName: '吴悠',
    avatarUrl: demoMediaRef('people/parent-04.svg'),
  },
  sportAgent: {
    id: 1008,
    phone: '13800010008',
    nickName: '教练阿凯',
    isSportCsAgent: true,
    avatarUrl: demoMediaRef('people/agent-03.svg'),
  },
} satisfies Readonly<Record<string, DemoAccount>>

/** Families whom the app asks to settle something first. */
export const unsettledAccounts = {
  newcomer: { id: 1011, phone: '13800010011', nickName: '用户738201', createdAt: Date.now() },
  withoutPassword: { id: 1012, phone: '13800010012', nickName: '唐宁' },
  initialPassword: { id: 1013, phone: '13800010013', nickName: '许嘉', mustChangePassword: true },
  unprovenPhone: {
    id: 1014,
    phone: '13800010014',
    nickName: '沈悦',
    phoneVerifySource: '',
    needsPhoneReverify: true,
    reverifyDeadlineAt: Date.now() - DAY_MS,
    phoneCorrectionAvailable: true,
  },
  leaving: { id: 1015, phone: '13800010015', nickName: '罗一鸣', deletionDueAt: Date.now() + 12 * DAY_MS },
} satisfies Readonly<Record<string, DemoAccount>>

/**
 * families.ts gives its merchants this password too, so a change here reaches both.
 */
export const demoPassword = 'Tarnwell2026'

const fill: DemoContent = ({ db, media }) => {
  // Hashed once before the loop; the credentials below all store this one result.
  const passwordHash = hashPassword(demoPassword)
  const createdAt = Date.now() - 120 * DAY_MS
  // The spread merges by key: a name that stood in both tables would leave only the entry of
  // `unsettledAccounts`.
  for (const account of Object.values<DemoAccount>({ ...demoAccounts, ...unsettledAccounts })) {
    // The account comes last, so its own `createdAt` wins: the newcomer joined just now, the
    // others 120 days ago.
    db.collection(Users).insert(newUser({ createdAt, ...account }))
    // A missing credential record is what makes this account one without a password.
    if (account.id !== unsettledAccounts.withoutPassword.id) {
      db.collection(Credentials).insert({ id: account.id, passwordHash, isDemo: true })
    }
  }

  const { id } = demoAccounts.parent
  // The first of the people who can sign in on a simulated phone.
  for (const provider of ['weixin', 'apple'] as const) {
    // Both providers lead to the same user, so either way of signing in opens the parent's
    // account.
    db.collection(Identities).insert({ provider, subject: 'lin-xiaowen', uid: id })
  }
  // The record below holds just the key, so the file has to be stored under this same one.
  const key = media.newKey('private/passports', 'passport.svg')
  media.put(key, readFileSync(join(projectDir, 'server/demo/media/papers/passport-01.svg')))
  db.collection(GuardianPassports).insert({ id, key })
  // The empty record goes first, so that the fields named here replace its blanks.
  db.collection(FamilyInfos).insert({
    ...emptyFamilyInfo,
    id,
    childNameZh: '陈思齐',
    childNameEn: 'Chen Siqi',
    childBirthDate: '2017-05-18',
    childGender: 'female',
    childNationality: '中国',
    city: '江苏省 苏州市 苏州工业园区',
    guardianName: 'LIN XIAOWEN',
    guardianRelation: '母亲',
    childEnglishLevel: '小学三年级。听力较好，能听懂简单指令；口语敢说，句子较短；认识常见单词，会写简单句子。',
  })
}

export default fill
