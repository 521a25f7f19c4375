/** Questions of the simulated phone. It asks one thing at a time: a newer question cancels the older one. */
import type { Component } from 'vue'
import { showOverApp } from './over-app'
import PhonePrompt from './PhonePrompt.vue'

export interface PromptChoice<T extends string = string> {
  value: T
  label: string
}

export interface Question<T extends string = string> {
  title: string
  text?: string
  choices: readonly PromptChoice<T>[]
  /** Outcomes that nobody can choose on a real phone. */
  faults?: readonly PromptChoice<T>[]
}

export interface OpenPrompt<T> {
  /** Undefined when it was cancelled. */
  readonly answer: Promise<T | undefined>
  /** Answers in the person's place; without an answer it counts as cancelled. */
  close(answer?: T): void
}

let cancelCurrent = () => {}

export function askOnPhone<T extends string>(question: Question<T>): OpenPrompt<T> {
  return openPrompt<T>(PhonePrompt, question)
}

/** For a question with a body of its own: `component` wraps `PhonePrompt` and emits "close" with the answer. */
export function openPrompt<T>(component: Component, props: object): OpenPrompt<T> {
  cancelCurrent()
  let close!: (answer?: T) => void
  const answer = new Promise<T | undefined>(resolve => (close = resolve))
  const takeAway = showOverApp(component, { ...props, onClose: close })
  void answer.then(takeAway)
  cancelCurrent = () => close()
  return { answer, close }
}
