/*
 * Leads a person through the dial by steps that each wait for one action. `start` goes to the
 * first step, the dial's handlers report what was done to `notifyDemo`, and a matching action
 * moves the tour on until `finish` ends it. Whether the age is locked decides both the list of
 * steps and the wording.
 */
import { computed, reactive, ref } from 'vue'
import { t, type MessageKey } from '@/locale/lookup'

/** What a person has done on the dial. */
export type DialAction = 'age-outer' | 'level' | 'center' | 'back-age'

interface TourStep {
  key: string
  highlight?: 'outer-age' | 'outer-level' | 'center' | 'profile-bar'
  /**
   * Left out in the last step, which no action can match, so that step stays until `finish` is
   * called.
   */
  awaits?: DialAction
}

const CEFR_GUEST_DEMO_STEPS: readonly TourStep[] = [
  { key: 'pick-age', highlight: 'outer-age', awaits: 'age-outer' },
  { key: 'pick-level', highlight: 'outer-level', awaits: 'level' },
  { key: 'back-age', highlight: 'center', awaits: 'back-age' },
  { key: 'done' },
]

const CEFR_PROFILE_DEMO_STEPS: readonly TourStep[] = [
  { key: 'pick-level', highlight: 'profile-bar', awaits: 'level' },
  { key: 'center', highlight: 'center', awaits: 'center' },
  { key: 'done' },
]

export type Tour = ReturnType<typeof useTour>

/** The walk through the dial. It moves on only when the person has really done what a step asks for. */
export function useTour(isAgeLocked: () => boolean) {
  const isRunning = ref(false)
  // Can lie past the end after the list changes: 3 is the last guest step, but the profile list
  // has only three, so `index` falls back to 0.
  const reached = ref(0)
  const steps = computed(() => (isAgeLocked() ? CEFR_PROFILE_DEMO_STEPS : CEFR_GUEST_DEMO_STEPS))
  // The list can change under a running tour.
  const index = computed(() => (reached.value < steps.value.length ? reached.value : 0))
  const step = computed(() => steps.value[index.value]!)

  // The key is put together at run time, hence the cast. Each step needs a title and a text in the
  // messages of its own list.
  const wordsOf = (part: 'title' | 'text') =>
    t(`cefrPage.${isAgeLocked() ? 'profileDemo' : 'demo'}.${step.value.key}.${part}` as MessageKey)

  return reactive({
    isRunning,
    index,
    length: computed(() => steps.value.length),
    title: computed(() => wordsOf('title')),
    text: computed(() => wordsOf('text')),
    highlight: computed(() => (isRunning.value ? step.value.highlight : undefined)),
    start(): void {
      reached.value = 0
      isRunning.value = true
    },
    finish(): void {
      isRunning.value = false
    },
    // Counts on from `index`, not `reached`, so after a fallback to 0 the next step is 1. Other
    // actions are ignored.
    notifyDemo(action: DialAction): void {
      if (isRunning.value && action === step.value.awaits) reached.value = index.value + 1
    },
  })
}
