/**
 * Texts travel with the code that says them. A file of the app that names a key ('cart.title') gets that one text
 * written into it. A file that composes keys (`cart.status${name}`, 'cart.' + name) imports the whole family.
 */
import { readdirSync, readFileSync, statSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { normalizePath, transformWithOxc } from 'vite'

const SOURCES = normalizePath(fileURLToPath(new URL('../src/', import.meta.url)))
const FAMILIES = `${SOURCES}locale/messages/`
const REGISTRY = `${SOURCES}locale/loaded-messages.ts`
const WHOLE_FAMILY = 'virtual:messages/'

/** A string that begins like a key: the key so far, its family, and whether more is joined to it. */
const KEY = /['"`](([a-z]\w*)\.[\w.-]*)(?:(\$\{|['"`]\s*\+)|['"`])/g
/** `${family}.title`: a key of whichever family has it. */
const KEY_WITHOUT_FAMILY = /`\$\{[^}]+\}\.([\w.-]+)`/g

/** @returns {import('vite').Plugin} */
export function messages() {
  return {
    name: 'tarnwell-messages',
    // After the templates are compiled, where `:key="tab.id"` no longer looks like a key.
    enforce: 'post',
    resolveId: { filter: { id: /^virtual:messages\// }, handler: id => `\0${id}` },
    load: {
      filter: { id: new RegExp(`^\0${WHOLE_FAMILY}`) },
      handler(id) {
        const family = id.slice(id.indexOf('/') + 1)
        return `import * as family from ${JSON.stringify(fileOf(family))};${registration('family')}`
      },
    },
    transform: {
      filter: { id: { include: /\.(ts|vue)($|\?vue)/, exclude: /type=style/ } },
      async handler(code, id) {
        if (!id.startsWith(SOURCES) || id.startsWith(FAMILIES) || id === REGISTRY) return
        const { texts, wholeFamilies, namedFamilies } = await messagesNamedIn(code)
        for (const family of namedFamilies) this.addWatchFile(fileOf(family))
        const imports = [...wholeFamilies].map(family => `import '${WHOLE_FAMILY}${family}';`).join('')
        const added = imports + (Object.keys(texts).length > 0 ? registration(JSON.stringify(texts)) : '')
        // No line is added, so that the source map still holds.
        return added ? { code: added + code, map: null } : undefined
      },
    },
  }
}

/**
 * The single texts and the whole families that this code needs.
 * @param {string} code
 */
export async function messagesNamedIn(code) {
  const families = readdirSync(FAMILIES).flatMap(file => file.match(/^(?!index\.)\w+(?=\.ts$)/) ?? [])
  /** @type {Record<string, unknown>} */
  const texts = {}
  /** @type {Set<string>} */
  const wholeFamilies = new Set()
  /** @type {Set<string>} */
  const namedFamilies = new Set()
  for (const [, key = '', family = '', joined] of code.matchAll(KEY)) {
    if (!families.includes(family)) continue
    namedFamilies.add(family)
    const table = await readFamily(family)
    if (!joined && table.has(key)) texts[key] = table.get(key)
    else if ([...table.keys()].some(each => each.startsWith(key))) wholeFamilies.add(family)
  }
  for (const [, name] of code.matchAll(KEY_WITHOUT_FAMILY)) {
    for (const family of families) {
      const text = (await readFamily(family)).get(`${family}.${name}`)
      if (!text) continue
      namedFamilies.add(family)
      texts[`${family}.${name}`] = text
    }
  }
  return { texts, wholeFamilies, namedFamilies }
}

/** @param {string} family */
function fileOf(family) {
  return `${FAMILIES}${family}.ts`
}

/** @param {string} expression */
function registration(expression) {
  return `import { addMessages as __addMessages } from ${JSON.stringify(REGISTRY)};__addMessages(${expression});`
}

/** @type {Map<string, { changedAt: number, table: Promise<Map<string, unknown>> }>} */
const tables = new Map()

/**
 * The texts of a family by their whole key, read anew when its file has changed.
 * @param {string} family
 */
function readFamily(family) {
  const changedAt = statSync(fileOf(family)).mtimeMs
  const known = tables.get(family)
  if (known?.changedAt === changedAt) return known.table
  const table = runFile(fileOf(family)).then(exported => new Map(flatten(exported)))
  tables.set(family, { changedAt, table })
  return table
}

/**
 * A family imports types only, so it runs by itself.
 * @param {string} file
 * @returns {Promise<object>}
 */
async function runFile(file) {
  const { code } = await transformWithOxc(readFileSync(file, 'utf8'), file)
  return import(`data:text/javascript;base64,${Buffer.from(code).toString('base64')}`)
}

/**
 * @param {object} family
 * @returns {[key: string, text: unknown][]}
 */
function flatten(family, path = '') {
  return Object.entries(family).flatMap(([name, entry]) =>
    Array.isArray(entry) ? [[path + name, entry]] : flatten(entry, `${path}${name}.`),
  )
}
