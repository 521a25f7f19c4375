/** Changes to the regions and slogan tags, which staff make one by one. */
import type { Sent } from '@/base/calls'
import {
  bilingualOptionKey,
  normalizeBilingualOption,
  OPTION_ACTIONS,
  TAG_DIMENSIONS,
  type BilingualOption,
  type OptionChange,
} from '@/model/institution/options'
import { oneOf, optional, readInput, text } from '../core/input'
import { ApiProblem, notFound } from '../core/problem'
import type { OptionLibraries } from './option-library-records'

/** Records that store the old key have to follow. */
export interface RenamedOption {
  /**
   * Together with `from` this picks the field to look at: `region` for `regionOptions`,
   * `homeSloganTags` for the other library.
   */
  readonly library: keyof OptionLibraries
  readonly from: string
  readonly to: string
}

/** The same record when it doesn't use the option. */
export function withRenamedOption<Fields extends { region?: unknown; homeSloganTags?: readonly string[] }>(
  fields: Fields,
  { library, from, to }: RenamedOption,
): Fields {
  // A region is a single value and the tags are a list, so each is matched in its own way. Handing
  // back `fields` itself when nothing matches is a promise to callers: `followRename` compares by
  // identity to skip contents that need no write.
  if (library === 'regionOptions') return fields.region === from ? { ...fields, region: to } : fields
  const { homeSloganTags } = fields
  if (!Array.isArray(homeSloganTags) || !homeSloganTags.includes(from)) return fields
  return { ...fields, homeSloganTags: homeSloganTags.map(tag => (tag === from ? to : tag)) }
}

const name = () => optional(text({ max: 60 }))

/** `input` names the action and the option: `{ action: 'renameRegion', oldLabel, label, labelEn }`. */
export function changeOptions(
  libraries: OptionLibraries,
  input: Sent<OptionChange>,
): { libraries: OptionLibraries; renamed: RenamedOption | null } {
  const { action, dimension, ...names } = readInput(input, {
    action: oneOf(OPTION_ACTIONS),
    label: name(),
    labelEn: name(),
    oldLabel: name(),
    newLabel: name(),
    newLabelEn: name(),
    dimension: optional(oneOf(TAG_DIMENSIONS)),
  })
  // `renameRegion` gives `regionOptions` and the verb `rename`. An action that doesn't end in
  // `Region` goes to the slogan tags.
  const library = action.endsWith('Region') ? 'regionOptions' : 'homeSloganTagOptions'
  const verb = action.replace(/Region|HomeSloganTag/, '')
  const zh = names.newLabel ?? names.label
  const en = names.newLabelEn ?? names.labelEn
  // The option is looked up by the key it has before the change. `oldLabel` goes first, because in
  // a rename `label` may hold the new name.
  const from = names.oldLabel ?? names.label ?? ''

  const options = [...libraries[library]]
  const index = options.findIndex(option => bilingualOptionKey(option) === from)
  const current = options[index]
  let renamed: RenamedOption | null = null
  if (verb === 'add') options.push(newOption({ zh, en, dimension }, options))
  else if (!current) throw notFound()
  else if (verb === 'remove') options.splice(index, 1)
  else if (verb === 'setDimension') options[index] = normalizeBilingualOption({ ...current, dimension })!
  else if (verb === 'rename') {
    // The option itself is left out, else a rename that leaves its key as it was would be refused
    // as a clash with itself.
    const others = options.filter(option => option !== current)
    options[index] = newOption({ ...current, key: '', zh, en }, others)
    // Taken from the normalized option and not from the input, so that records get exactly the key
    // the library now holds.
    renamed = { library, from, to: options[index].key }
  } else {
    // At either end there is no neighbour and the order stays. The inner `splice` runs first:
    // moving B up in [A, B, C] leaves [A, C] and then puts B at 0, and moving it down puts it at
    // 2, after C.
    const neighbour = index + (verb === 'moveUp' ? -1 : 1)
    if (options[neighbour]) options.splice(neighbour, 0, ...options.splice(index, 1))
  }
  return { libraries: { ...libraries, [library]: options }, renamed }
}

function newOption(input: unknown, others: readonly BilingualOption[]): BilingualOption {
  const option = normalizeBilingualOption(input)
  if (!option) throw new ApiProblem(400, 'NAME_MISSING', ['请填写名称', 'Please enter a name'])
  if (others.some(other => bilingualOptionKey(other) === option.key)) {
    throw new ApiProblem(409, 'NAME_IN_USE', ['该名称已存在', 'This name is already there'])
  }
  return option
}
