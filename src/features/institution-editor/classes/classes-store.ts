import { computed, ref, shallowRef } from 'vue'
import { layChangesOver } from '@/base/changes'
import { getAppLocale } from '@/locale/lookup'
import { countNamedStudents } from '@/model/classes/class-students'
import { classEnrollmentLabel, generateCustomClassKey } from '@/model/classes/class-list'
import {
  createDefaultClassConfig,
  normalizeEnrollmentConfig,
  updateClassConfig,
  type ClassPatch,
  type EnrollmentConfig,
} from '@/model/classes/classes'
import { withOwnPrices } from '@/model/classes/own-prices'
import { pickShowcaseClassKeys, resolveShowcaseClassKeys } from '@/model/classes/showcase-classes'
import type { InstitutionRecord } from '@/model/institution/institution'
import type { EditorCore } from '../core/editor-core'
import type { EditorStore } from '../core/editor-store'
import type { MaterialsStore } from '../materials/materials-store'
import { createTextbooks } from './textbooks/textbooks'
import { listOwnTimetables, storeOwnTimetables } from './timetables/own-timetables'
import { createTimetables } from './timetables/timetables'

export type ClassesStore = ReturnType<typeof createClassesStore>

export const ENROLLMENT_ANCHOR = 'edit-anchor-enrollment'

/** The classes of a school, with their students, textbooks and timetables, and the two that its home card shows. */
export function createClassesStore({ edit, markEdit, isFilled }: EditorCore, materials: MaterialsStore) {
  const enrollmentConfig = shallowRef(normalizeEnrollmentConfig(null))
  /** The same as it is saved. */
  const storedConfig = computed(() => storeOwnTimetables(enrollmentConfig.value))
  const chosenShowcaseKeys = shallowRef<string[]>([])
  const chosenClassKey = ref('')

  const classKeys = computed(() => enrollmentConfig.value.classDefs.map(def => def.key))
  const classList = computed(() => classKeys.value.map(key => ({ key, ...enrollmentConfig.value.classes[key]! })))
  const activeClass = computed(
    () => classList.value.find(({ key }) => key === chosenClassKey.value) ?? classList.value[0],
  )
  const visibleKeys = computed(() => classList.value.filter(each => each.showClass).map(({ key }) => key))
  const homeShowcaseClassKeys = computed(() => chosenShowcaseKeys.value.filter(key => visibleKeys.value.includes(key)))
  /** What the home card shows: without a choice, the first two classes that families see. */
  const shownShowcaseKeys = computed(() => resolveShowcaseClassKeys(homeShowcaseClassKeys.value, visibleKeys.value))

  /** The one way to change the section. `mutate` gets a copy; rosters and counts are put right afterwards. */
  function change(mutate: (config: EnrollmentConfig) => void): void {
    edit(ENROLLMENT_ANCHOR, () => {
      const copy = normalizeEnrollmentConfig(enrollmentConfig.value)
      mutate(copy)
      enrollmentConfig.value = normalizeEnrollmentConfig(copy)
    })
  }

  function updateClass(key: string, patch: ClassPatch): void {
    change(config => Object.assign(config, updateClassConfig(config, key, patch)))
  }

  function addClass(patch: ClassPatch & { label: string; labelEn: string }): void {
    const { label, labelEn } = patch
    const key = generateCustomClassKey(label || labelEn)
    change(config => {
      config.showSection = true
      config.classDefs.push({ key, label, labelEn })
      config.classes[key] = createDefaultClassConfig(label)
    })
    updateClass(key, patch)
    chosenClassKey.value = key
  }

  const textbooks = createTextbooks(materials)
  const timetables = createTimetables(enrollmentConfig, change)

  const store = {
    load(content: InstitutionRecord) {
      enrollmentConfig.value = listOwnTimetables(withOwnPrices(content))
      chosenShowcaseKeys.value = pickShowcaseClassKeys(content.homeShowcaseClassKeys ?? [], classKeys.value)
    },
    content: () => ({ enrollmentConfig: storedConfig.value, homeShowcaseClassKeys: shownShowcaseKeys.value }),
    isEmpty: {
      class: () =>
        classList.value.length === 0 || classList.value.some(each => !isFilled({ zh: each.label, en: each.labelEn })),
      showcase: () => homeShowcaseClassKeys.value.length === 0,
      students: () => classList.value.every(each => countNamedStudents(each.students) === 0),
    },
    onShow: () => void textbooks.loadTextbookPresets(),
  } satisfies EditorStore

  return {
    ...store,
    textbooks,
    timetables,
    enrollmentConfig: computed(() => enrollmentConfig.value),
    storedConfig,
    classList,
    classNames: computed(() => classList.value.map(each => classEnrollmentLabel(each, getAppLocale()))),
    activeClass,
    homeShowcaseClassKeys,
    shownShowcaseKeys,
    change,
    updateClass,

    selectClass(key: string): void {
      chosenClassKey.value = key
      markEdit(ENROLLMENT_ANCHOR)
    },

    addClass,

    /** `opened` is the class as it was when its form was opened; what others have changed in it since stays. */
    saveClass(patch: ClassPatch & { label: string; labelEn: string }, opened?: typeof activeClass.value): void {
      const present = classList.value.find(({ key }) => key === opened?.key)
      const edited = { ...opened, ...patch }
      if (present) updateClass(present.key, layChangesOver<ClassPatch>(present, opened, edited))
      else addClass(edited)
    },

    removeClass(key: string): void {
      change(config => (config.classDefs = config.classDefs.filter(def => def.key !== key)))
    },

    setShowcaseClasses(keys: readonly string[]): void {
      edit(ENROLLMENT_ANCHOR, () => (chosenShowcaseKeys.value = pickShowcaseClassKeys(keys, classKeys.value)))
    },
  }
}
