/** What the phone says and asks over a page. Nothing here hides or shows the page beneath. */
import { readingTimeMs } from '@/base/text'
import { PhoneFailure } from '../failure'
import { coverBackKey } from '../pages'
import ActionSheet from './ActionSheet.vue'
import DialogBox from './DialogBox.vue'
import { openLayer, raiseStage } from './open-layers'
import { blocker, toast } from './state'

// --- said ------------------------------------------------------------------------------------------------------------

export interface ToastOptions {
  /** Milliseconds; by default as long as the text takes to read, within limits. */
  duration?: number
  icon?: 'success' | 'loading'
}

const TOAST_MS = { least: 1500, most: 6000 }
const toastTimeOf = (text: string) => Math.min(Math.max(readingTimeMs(text), TOAST_MS.least), TOAST_MS.most)

let toastTimer: ReturnType<typeof setTimeout> | undefined

/** One toast at a time: a new one takes the place of the old one. */
export function showToast(text: string, { duration = toastTimeOf(text), icon }: ToastOptions = {}): void {
  raiseStage()
  toast.value = { text, icon }
  clearTimeout(toastTimer)
  toastTimer = setTimeout(() => (toast.value = null), duration)
}

let uncoverBackKey = () => {}

/** Blocks the screen with a text and a spinner until `hideLoading`. A second call only changes the text. */
export function showLoading(text: string): void {
  raiseStage()
  uncoverBackKey()
  uncoverBackKey = coverBackKey(() => {})
  blocker.value = { text, icon: 'loading' }
}

/** Does nothing when there is no loading indicator. */
export function hideLoading(): void {
  uncoverBackKey()
  blocker.value = null
}

/** The loading indicator for as long as `work` runs, gone however that ends. */
export async function whileLoading<T>(text: string, work: () => Promise<T>): Promise<T> {
  showLoading(text)
  try {
    return await work()
  } finally {
    hideLoading()
  }
}

// --- asked -----------------------------------------------------------------------------------------------------------

export interface DialogOptions {
  title?: string
  /** The sum that is decided on, "RM 6,290". */
  price?: string
  /** Line breaks are kept. */
  text?: string
  /** The phone's own words by default. */
  confirmText?: string
  cancelText?: string
  /** Only the confirm button: there is something to know and nothing to decide. */
  noCancel?: boolean
  /** The back key does nothing. */
  stays?: boolean
  /** Something is lost for good: the confirm button is red. */
  isHarmful?: boolean
}

/** True when it was confirmed. */
export async function showDialog({ stays, ...options }: DialogOptions): Promise<boolean> {
  const answer = await openLayer<string>(DialogBox, options, stays)
  return answer !== undefined
}

interface TextQuestion extends Omit<DialogOptions, 'stays'> {
  value?: string
  placeholder?: string
  maxLength?: number
  /** The thing that the question is about. Asked again, it begins with the last answer, which may have got lost. */
  about?: string | number
}

const lastAnswers = new Map<string, string>()

/** For when another person begins to use the app. */
export const forgetAnswers = (): void => lastAnswers.clear()

/** A dialog with an input. Gives the text as it was typed, or null when it was cancelled. */
export async function askForText(question: TextQuestion): Promise<string | null> {
  const { about, value, placeholder, maxLength, ...options } = question
  const name = about && `${options.title} ${about}`
  const input = { value: value ?? (name && lastAnswers.get(name)), placeholder, maxLength }
  const answer = (await openLayer<string>(DialogBox, { ...options, input })) ?? null
  if (name && answer !== null) lastAnswers.set(name, answer)
  return answer
}

interface SheetItem {
  text: string
  /** A name from the icon sprite, "camera". */
  icon?: string
  /** The choice of this moment. */
  isCurrent?: boolean
}

/** Gives the index of the chosen item; rejects with a text that holds "cancel" when the sheet was dismissed. */
export async function showActionSheet(items: readonly (string | SheetItem)[], title?: string): Promise<number> {
  const entries = items.map(item => (typeof item === 'string' ? { text: item } : item))
  const index = await openLayer<number>(ActionSheet, { items: entries, title })
  if (index === undefined) throw new PhoneFailure('showActionSheet:fail cancel')
  return index
}
