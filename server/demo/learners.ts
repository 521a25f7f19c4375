/*
 * Fills the database with learner profiles and with appeals over an ID card number that is already
 * taken. The profiles are built when the module loads and are exported. They are inserted first,
 * and the appeals then reuse the number of one of these children. Each appeal stores its own
 * photos through the services before its record is written.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { createBlankLearnerProfile, type ProfileType } from '@/model/learners/profiles'
import { DAY_MS, HOUR_MS } from '../core/limits'
import { projectDir } from '../core/project'
import type { DemoContent } from '../core/services'
import { keepAppealPhoto } from '../learners/appeals'
import { IdCardAppeals, LearnerProfiles, type Appeal, type Profile } from '../learners/records'
import { demoAccounts } from './accounts'
import { familyUid } from './families'

type Person = readonly [nameZh: string, nameEn: string, gender: string, idCardNo: string, region: string]

/** The birth date is read from the number. Its place, "0099", is one that no card has. */
function learner(id: number, uid: number, relation: string, [nameZh, nameEn, gender, idCardNo, region]: Person) {
  // An account holder who is the learner gets an adult profile; any other relation gives a
  // child's.
  const type: ProfileType = relation === '本人' ? 'adult' : 'child'
  // Skips six characters, then takes year, month and day: 320099 20170518 0026 becomes 2017-05-18.
  // A number too short to match would be kept unchanged as the date.
  const birthDate = idCardNo.replace(/^.{6}(.{4})(..)(..).*/, '$1-$2-$3')
  const person = { nameZh, nameEn, gender, idCardNo, region, birthDate, relation, nationality: '中国' }
  return { ...createBlankLearnerProfile(type), ...person, id, uid } satisfies Profile & { id: number }
}

const SUZHOU = '江苏省 苏州市 苏州工业园区'
const HANGZHOU = '浙江省 杭州市 西湖区'
const parent = demoAccounts.parent.id

export const demoLearners = {
  daughter: learner(1, parent, '母亲', ['陈思齐', 'Siqi', '女', '320099201705180026', SUZHOU]),
  mother: learner(2, parent, '本人', ['林晓雯', '', '女', '320099198703090021', SUZHOU]),
  /** Has no child yet, and can bind with the demo parent. */
  father: learner(3, familyUid('陈家两兄弟'), '本人', ['陈志远', '', '男', '320099198508120013', SUZHOU]),
  otherMother: learner(4, familyUid('小满妈妈'), '本人', ['许文静', '', '女', '330099198911020048', HANGZHOU]),
  otherChild: learner(5, familyUid('小满妈妈'), '母亲', ['周小满', 'Mandy', '女', '33009920160521006X', HANGZHOU]),
}

const fill: DemoContent = services => {
  const { db, media } = services
  for (const profile of Object.values(demoLearners)) db.collection(LearnerProfiles).insert(profile)

  // The family appeals for the number on otherChild's profile, which belongs to a different
  // account. Fields in outcome replace the pending defaults.
  function appeal(nickName: string, ageMs: number, outcome: Partial<Appeal> = {}): void {
    const uid = familyUid(nickName)
    // keepAppealPhoto hands over the key, and the callback writes the picture under it.
    const photo = (file: string) =>
      keepAppealPhoto(services, uid, '.svg', key =>
        media.put(key, readFileSync(join(projectDir, `server/demo/media/${file}.svg`))),
      )
    db.collection(IdCardAppeals).insert({
      uid,
      idCardNo: demoLearners.otherChild.idCardNo,
      childPhotoUrl: photo('people/child-02'),
      idFrontUrl: photo('papers/id-card-front'),
      idBackUrl: photo('papers/id-card-back'),
      status: 'pending',
      createdAt: Date.now() - ageMs,
      adminNote: '',
      ...outcome,
    })
  }
  // The same family appears twice: turned down six days ago, and waiting again since five hours
  // ago.
  appeal('老周在路上', 6 * DAY_MS, { status: 'rejected', adminNote: '身份证照片不够清晰，请重新拍摄后再提交' })
  appeal('老周在路上', 5 * HOUR_MS)
}

export default fill
