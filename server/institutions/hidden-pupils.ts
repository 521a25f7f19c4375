/** Children whose families don't want them shown among the pupils of a class. Their school goes on seeing them. */
import { createHmac } from 'node:crypto'
import { isSameValue } from '@/base/changes'
import { firstText, toList, toRecord } from '@/base/fields'
import type { InstitutionRecord } from '@/model/institution/institution'
import { emptyFamilyInfo, FamilyInfos } from '../account/family-info-records'
import { defineCollection, type Documents } from '../core/documents'
import { secretFor } from '../core/secrets'
import { Orders } from '../enrollment/records'
import { Institutions, markChanged } from './records'

/**
 * Stands for one family at one institution. A family that has paid at two institutions has two
 * records, with the same marks in both.
 */
interface HiddenPupil {
  /** Null after the account: the wish outlives it. */
  uid: number | null
  institutionId: number
  /** Nobody can read a name out of them. */
  marks: readonly string[]
}

const HiddenPupils = defineCollection<HiddenPupil>('hidden-pupils', ['uid', 'institutionId'])

/**
 * Case and whitespace are taken out before hashing, so "Li Wei" and "LIWEI" give the same mark. A
 * blank name gives none, so the result can be shorter than the list of names.
 */
function marksOf(db: Documents, names: readonly string[]): string[] {
  const secret = secretFor('hidden-pupils', db)
  const plain = names.map(name => name.toLowerCase().replace(/\s/g, '')).filter(Boolean)
  return plain.map(name => createHmac('sha256', secret).update(name).digest('base64url'))
}

/** To be called when the family's wish, its child's name or its orders have changed, and before its account goes. */
export function followFamilyWish(db: Documents, uid: number, { isLeaving = false } = {}): void {
  const hidden = db.collection(HiddenPupils)
  const family = db.collection(FamilyInfos).get(uid) ?? emptyFamilyInfo
  const marks = marksOf(db, [family.childNameZh ?? '', family.childNameEn ?? ''])
  // Without a name there is nothing to match, so nothing is stored. An account that goes counts as
  // hidden even when its profile was visible.
  const isHidden = marks.length > 0 && (isLeaving || !family.childProfileVisible)
  const orders = db.collection(Orders)
  const paid = isHidden ? orders.pick(['productId'], { uid, type: 'institution', paidAt: { gt: 0 } }) : []
  const wanted = [...new Set(paid.map(({ productId }) => Number(productId)))].map(institutionId => ({
    uid: isLeaving ? null : uid,
    institutionId,
    marks,
  }))
  // Read before the delete: the old records decide whether there is anything to write, and name
  // the institutions that may lose one.
  const before = hidden.find({ uid })
  if (
    isSameValue(
      before.map(({ id: _, ...each }) => each),
      wanted,
    )
  )
    return
  // On leaving, the records with the uid give way to ones with null, which a later call for this
  // uid neither finds nor deletes.
  hidden.delete({ uid })
  for (const each of wanted) hidden.insert(each)
  // Institutions from the old records count too, since a pupil who is shown again changes what
  // they give out.
  for (const { institutionId } of [...before, ...wanted]) db.collection(Institutions).update(institutionId, markChanged)
}

export function hasHiddenPupils(db: Documents, institutionId: number): boolean {
  return db.collection(HiddenPupils).count({ institutionId }) > 0
}

/** Their seats stay taken, and say nothing. */
export function withoutHiddenPupils(
  db: Documents,
  institutionId: number,
  content: InstitutionRecord,
): InstitutionRecord {
  const hidden = new Set(
    db
      .collection(HiddenPupils)
      .find({ institutionId })
      .flatMap(({ marks }) => marks),
  )
  if (!hidden.size || !content.enrollmentConfig) return content
  const hide = (pupil: unknown) => {
    const names = [firstText(pupil, 'nameZh', 'name'), firstText(pupil, 'nameEn')]
    // One matching name is enough. The pupil stays in the list, so the number of students is the
    // same.
    return marksOf(db, names).some(mark => hidden.has(mark)) ? { ...toRecord(pupil), visible: false } : pupil
  }
  const classes = Object.entries(toRecord(content.enrollmentConfig.classes)).map(([key, config]) => {
    const { students, ...others } = toRecord(config)
    return [key, { ...others, students: toList(students).map(hide) }]
  })
  return { ...content, enrollmentConfig: { ...content.enrollmentConfig, classes: Object.fromEntries(classes) } }
}
