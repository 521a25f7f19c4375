import { defineCollection } from '../core/documents'

/** Under the uid: what institutions need to know of a family to arrange classes and lunch. */
interface FamilyInfo {
  childNameZh: string | null
  childNameEn: string | null
  childBirthDate: string | null
  childGender: 'male' | 'female' | null
  childNationality: string | null
  /** Whether institutions may show the child among those of a class. */
  childProfileVisible: boolean
  childDisplayNameMode: 'zh' | 'en'
  city: string | null
  guardianName: string | null
  guardianRelation: string | null
  classStartTime: string | null
  classEndTime: string | null
  lunchOrdered: boolean | null
  childEnglishLevel: string | null
}

export const FamilyInfos = defineCollection<FamilyInfo>('family-info')

export const emptyFamilyInfo: FamilyInfo = {
  childNameZh: null,
  childNameEn: null,
  childBirthDate: null,
  childGender: null,
  childNationality: null,
  childProfileVisible: true,
  childDisplayNameMode: 'zh',
  city: null,
  guardianName: null,
  guardianRelation: null,
  classStartTime: null,
  classEndTime: null,
  lunchOrdered: null,
  childEnglishLevel: null,
}

/** Under the uid: the photo of the guardian's passport, a private file. */
export const GuardianPassports = defineCollection<{ key: string }>('guardian-passports')
