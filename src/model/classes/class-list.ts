/** What cards and lists tell of the classes of an institution. Their own pages read more of them: classes.ts. */
import { firstText, isRecord, toList, toNumber, toRecord, toText, type LooseRecord } from '@/base/fields'
import { firstCodePoints } from '@/base/text'
import type { AppLocale } from '@/locale/lookup'
import { pickByLocale } from '../text/bilingual'
import { normalizeTuitionDiscount, type TuitionDiscount } from '../tuition/discounts'
import { readTuitionFields, readTuitionTable } from '../tuition/read-tuition'
import { normalizeTuitionDisplayMode, type TuitionPeriodKind } from '../tuition/tuition-periods'
import type { TuitionTable } from '../tuition/tuition-table'
import { normalizeClassCount, normalizeSeatCount } from './class-size'

export interface ClassDef {
  key: string
  label: string
  labelEn: string
}

/** What cards tell of a class. */
export interface ClassBasics {
  label: string
  labelEn: string
  /** Ages that the class is for, 3 to 99. */
  minAge: number | null
  maxAge: number | null
  /** Students that the class needs and takes, 1 to 30. */
  minCount: number | null
  maxCount: number
  /** Whether families see the class. */
  showClass: boolean
  /** Prices of its own; null: those of the institution. */
  tuitionTable: TuitionTable | null
  tuitionPriceDisplayMode: TuitionPeriodKind
  /** Once enabled, the discount of the institution no longer applies to the class. */
  discount: TuitionDiscount
}

/** The classes as a row of a list has them, whose card needs no more. */
export interface ClassList {
  classDefs: readonly ClassDef[]
  classes: Readonly<Record<string, ClassBasics>>
}

const DEFAULT_LABEL = '班级'

/** The keys of the classes that a new institution starts with. Sample classes have them too. */
export const DEMO_CLASS_KEYS = ['kids', 'teens', 'adult'] as const
export type DemoClassKey = (typeof DEMO_CLASS_KEYS)[number]

export function generateCustomClassKey(label: string, now: Date | number = new Date()): string {
  const name = firstCodePoints(label.trim().replace(/\s+/g, '_'), 24) || 'class'
  return `custom_${name}_${Number(now).toString(36).slice(-4)}`
}

export function normalizeAgeValue(value: unknown): number | null {
  const age = Math.floor(toNumber(value) ?? 0)
  return age < 3 ? null : Math.min(age, 99)
}

/** The minimum, held to the maximum where there is one. */
function atMost(min: number | null, max: number | null): number | null {
  return min === null || max === null ? min : Math.min(min, max)
}

/** `def` names the class where the stored one has no name. */
export function readClassBasics(raw: unknown, def: Partial<ClassDef>): ClassBasics {
  const stored = toRecord(raw)
  const maxCount = normalizeSeatCount(stored.maxCount)
  const maxAge = normalizeAgeValue(stored.maxAge)
  return {
    label: firstText(stored, 'label') || firstText(def, 'label') || firstText(stored, 'labelEn') || DEFAULT_LABEL,
    labelEn: firstText(stored, 'labelEn') || firstText(def, 'labelEn'),
    minAge: atMost(normalizeAgeValue(stored.minAge), maxAge),
    maxAge,
    minCount: atMost(normalizeClassCount(stored.minCount), maxCount),
    maxCount,
    showClass: stored.showClass !== false,
    tuitionTable: isRecord(stored.tuitionTable) ? readTuitionTable(stored.tuitionTable) : null,
    tuitionPriceDisplayMode: normalizeTuitionDisplayMode(stored.tuitionPriceDisplayMode),
    discount: normalizeTuitionDiscount(stored.discount),
  }
}

export function normalizeClassDefs(classDefs: unknown): ClassDef[] {
  return toList(classDefs).map(raw => {
    const stored = toRecord(raw)
    return {
      key: toText(stored.key) || generateCustomClassKey(toText(stored.label)),
      // A class may be named in English alone.
      label: firstText(stored, 'label', 'labelEn') || DEFAULT_LABEL,
      labelEn: toText(stored.labelEn),
    }
  })
}

export function readClassList(raw: unknown): ClassList {
  const stored = toRecord(raw)
  const classDefs = normalizeClassDefs(stored.classDefs)
  const classes = toRecord(stored.classes)
  return {
    classDefs,
    classes: Object.fromEntries(classDefs.map(def => [def.key, readClassBasics(classes[def.key], def)])),
  }
}

export type ClassRow = ReturnType<typeof readClassRow>

/** For a row of a list: names, sizes and prices of its classes, without what only their page shows. */
export function readClassRow(stored: LooseRecord) {
  return {
    ...readTuitionFields(stored),
    enrollmentConfig: readClassList(classesOf(stored)),
    homeShowcaseClassKeys: readClassKeys(stored.homeShowcaseClassKeys),
  }
}

/** Some answers have the classes under another name. */
export const classesOf = ({ enrollmentConfig, enrollmentConfigList }: LooseRecord) =>
  enrollmentConfig ?? enrollmentConfigList

export const readClassKeys = (keys: unknown) => toList(keys).map(toText).filter(Boolean)

/** A class that was named in English alone is stored with the default as its Chinese name, which tells no two apart. */
export function classEnrollmentLabel(
  { label, labelEn = '' }: { label: string; labelEn?: string },
  locale: AppLocale,
): string {
  return pickByLocale(label === DEFAULT_LABEL && labelEn ? '' : label, labelEn, locale)
}
