/*
 * Adds the parents and the schools that answer chats to the users. A family's place in the list
 * decides its uid, its phone number and the day it joined, so other demo content can find a uid by
 * name without the database. New families therefore belong at the end: one put in between would
 * shift all that follow. Families get no credential, while the schools get one with the shared
 * demo password.
 */
import { hashPassword } from '../account/passwords'
import { Credentials, newUser, Users } from '../account/records'
import { DAY_MS } from '../core/limits'
import type { DemoContent } from '../core/services'
import { demoPassword } from './accounts'
import { drawOutfits, portrait, type Portrait } from './schools/portraits'

/** Parents who have been to Malaysia and tell about it. They sign in by a code. */
const families: readonly (readonly [nickName: string, portrait?: Portrait])[] = [
  ['小满妈妈', 'parent-02'],
  ['老周在路上', 'parent-08'],
  ['Emma Zhang', 'parent-01-blue'],
  ['豆豆爸', 'parent-05'],
  ['江南一棵树'],
  ['Mia妈', 'parent-04'],
  ['陈家两兄弟', 'parent-06'],
  ['Grace Lim', 'parent-03-blue'],
  ['橙子和橘子'],
  ['David Wong', 'parent-05-blue'],
  ['安安麻麻', 'parent-01-plum'],
  ['一只慢吞吞'],
  ['Sophie Martin', 'parent-02-green'],
  ['乐乐外婆'],
  ['王先生', 'parent-07'],
  ['Hana Kim', 'parent-04-blue'],
  ['成都小辣椒', 'parent-03'],
  ['Kevin'],
  ['朵朵的夏天', 'parent-02-plum'],
  ['北方有佳木'],
  ['Yuki Tanaka', 'parent-04-plum'],
  ['两个娃的工程师', 'parent-06-plum'],
  ['Ruby Chen'],
  ['大鹏展翅', 'parent-08-plum'],
  ['西西弗妈'],
  ['Nurul'],
  ['苏州阿姨', 'parent-03-plum'],
  ['Tom & Jerry爸', 'parent-07-green'],
  ['晚风'],
  ['Olivia Brown'],
  ['糯米团子妈', 'parent-01'],
  ['广州骑楼', 'parent-05-plum'],
  ['Ananya'],
  ['随遇而安的林'],
]

/** Schools that answer chats themselves, by uid. They sign in like the other demo accounts. */
export const demoMerchants = { twinPalms: 2101, subangLakeside: 2102, nutmegLane: 2103, kopiCorner: 2104 } as const

/**
 * The type demands a name for each key of `demoMerchants`.
 */
const merchantNames: Readonly<Record<keyof typeof demoMerchants, string>> = {
  twinPalms: '双棕语言中心',
  subangLakeside: '梳邦湖畔英语学校',
  nutmegLane: '豆蔻巷英语',
  kopiCorner: '咖啡角',
}

/** The uid of a family by its name. */
export function familyUid(nickName: string): number {
  // The first family gets 2001 and the 34th 2034, well below the merchants, who start at 2101. Of
  // two equal names only the first would be found.
  const index = families.findIndex(([name]) => name === nickName)
  // A misspelt name stops the fill instead of yielding the uid 2000.
  if (index < 0) throw new Error(`Unknown family: ${nickName}`)
  return 2001 + index
}

const fill: DemoContent = ({ db, media }) => {
  drawOutfits(media)
  const users = db.collection(Users)
  // Families join nine days apart: the first 400 days ago, the last of the 34 only 103. From the
  // 46th on, the date would lie in the future.
  const joined = Date.now() - 400 * DAY_MS
  for (const [index, [nickName, face]] of families.entries()) {
    // The phone of the first family has to match the one in `longChat`. The number in it has two
    // digits, which is enough for 99 families.
    users.insert({
      ...newUser({ phone: `138000200${String(index + 1).padStart(2, '0')}`, nickName }),
      id: familyUid(nickName),
      avatarUrl: face ? portrait(face) : '',
      createdAt: joined + index * 9 * DAY_MS,
    })
  }
  const passwordHash = hashPassword(demoPassword)
  for (const [name, id] of Object.entries(demoMerchants)) {
    const nickName = merchantNames[name as keyof typeof demoMerchants]
    const phone = `1380002${String(id)}`
    // The id comes after the spread, so the fixed uid holds whatever `newUser` returns.
    users.insert({ ...newUser({ phone, nickName, role: 'merchant', isInstitutionCsMerchant: true }), id })
    db.collection(Credentials).insert({ id, passwordHash, isDemo: true })
  }
}

export default fill
