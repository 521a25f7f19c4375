/** What has changed within one thing, part by part, for whoever decides on it. */
import { localText } from '@/locale/lookup'

/**
 * Named as its editor names it. Of a text both versions are told, of a list what came and went, and of a `file` only that
 * there is another one: its text is what tells it from others.
 */
export type Part = readonly [name: string, value: string | readonly string[], kind?: 'file']

/** "年龄：6 – 12 → 6 – 14", "单元：删除 Unit 3", "头像：已更换" */
export function partChanges(before: readonly Part[], after: readonly Part[]): string[] {
  const old = new Map(before.map(([name, value]) => [name, value]))
  const fresh = new Map(after.map(([name, value]) => [name, value]))
  const files = new Set([...before, ...after].flatMap(([name, , kind]) => (kind === 'file' ? name : [])))
  return [...new Set([...fresh.keys(), ...old.keys()])].flatMap(name => {
    const [was, is] = [old.get(name) ?? '', fresh.get(name) ?? '']
    const change =
      isText(was) && isText(is) ? textChange(was, is, files.has(name)) : listChange(toLines(was), toLines(is))
    return change ? `${name}${localText(['：', ': '])}${change}` : []
  })
}

const isText = (value: Part[1]) => typeof value === 'string'
const toLines = (value: Part[1]) => (typeof value === 'string' ? [value].filter(Boolean) : value)

function textChange(was: string, is: string, isFile: boolean): string {
  if (was === is) return ''
  if (!isFile) return `${was || '—'} → ${is || '—'}`
  if (!was) return localText(['已添加', 'added'])
  return localText(is ? ['已更换', 'replaced'] : ['已删除', 'removed'])
}

function listChange(was: readonly string[], is: readonly string[]): string {
  const join = (list: readonly string[]) => list.join(localText(['、', ', ']))
  const came = is.filter(entry => !was.includes(entry))
  const went = was.filter(entry => !is.includes(entry))
  const changes = [
    came.length > 0 && localText([`新增 ${join(came)}`, `added ${join(came)}`]),
    went.length > 0 && localText([`删除 ${join(went)}`, `removed ${join(went)}`]),
  ].filter(Boolean)
  if (changes.length > 0) return changes.join(localText(['；', '; ']))
  return was.join('\n') === is.join('\n') ? '' : localText(['顺序有改', 'in another order'])
}
