/** The sections of the home page with their kinds: the language schools, and all that families need beside them. */
import { bothTexts, type MessageKey } from '@/locale/lookup'
import { HUB_MODULE_KEYWORDS, HUB_MODULE_TREE, type HubModule, type HubSub } from '@/model/hub/hub-tables'

export type HubItemKey = 'english-inst' | HubSub

export interface HubKind {
  key: HubItemKey
  label: MessageKey
}

export interface HubSection {
  key: HubModule
  label: MessageKey
  kinds: readonly HubKind[]
  /** What a person types who looks for it. */
  keywords: readonly string[]
}

const LABELS: Readonly<Record<HubModule, MessageKey>> = {
  english: 'cart.categoryEnglish',
  stay: 'cart.categoryStay',
  sport: 'cart.categorySport',
  travel: 'cart.categoryTravel',
  life: 'cart.categoryLife',
}

const SCHOOLS: HubKind = { key: 'english-inst', label: 'home.hubEnglishInst' }

export const HUB_SECTIONS: readonly HubSection[] = HUB_MODULE_TREE.map(({ key, subs }) => {
  const services = subs.map(({ key, name }) => ({ key, label: name }))
  const kinds = key === 'english' ? [SCHOOLS, ...services] : services
  return { key, label: LABELS[key], keywords: HUB_MODULE_KEYWORDS[key], kinds }
})

export const HUB_KINDS: readonly HubKind[] = HUB_SECTIONS.flatMap(({ kinds }) => kinds)

const plain = (text: string) => text.trim().toLowerCase()
const namesOf = ({ label }: HubKind | HubSection) => bothTexts(label).map(plain)

/**
 * The kinds that a text names: the one whose label it holds, else those of the section that it names by a part of one of
 * its keywords or with more around it. "私教" stands in the label of one of them alone.
 */
export function findNamedKinds(text: string): readonly HubKind[] {
  const name = plain(text)
  if (!name) return []
  const named = HUB_KINDS.find(kind => namesOf(kind).some(label => name.includes(label)))
  if (named) return [named]
  const isKeyword = (word: string) => word.includes(name) || name.includes(word)
  const kinds = HUB_SECTIONS.find(({ keywords }) => keywords.some(isKeyword))?.kinds ?? []
  const meant = kinds.filter(kind => namesOf(kind).some(label => label.includes(name)))
  return meant.length === 1 ? meant : kinds
}

/** Whoever searches for "住宿" or "拼房" wants all shared rooms, though few of them say so. */
export function isLabelOf(key: HubItemKey, text: string): boolean {
  const isNamed = (named: HubKind | HubSection) => namesOf(named).includes(plain(text))
  return HUB_SECTIONS.some(section =>
    section.kinds.some(kind => kind.key === key && (isNamed(kind) || isNamed(section))),
  )
}

/** The same for "健身" or "团购", as long as nothing there says so. */
export function isKeywordOf(key: HubItemKey, text: string): boolean {
  const isWhole = HUB_SECTIONS.some(({ keywords }) => keywords.includes(plain(text)))
  return isWhole && findNamedKinds(text).some(kind => kind.key === key)
}
