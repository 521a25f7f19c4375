/**
 * The order of the rooms (see README, "Where things live"): which file may import which. Run by "npm test".
 * That only src/phone/ touches the browser is a rule of eslint.config.js.
 */
import { readdir, readFile } from 'node:fs/promises'
import { join, posix } from 'node:path'
import { pathToFileURL } from 'node:url'

/** From the ground up: a file imports from its own room and from those before it. The last one is src/ itself. */
const ROOMS = 'base phone locale model routes api session media records shell ui features dev'.split(' ')
const ENTRY = 'src'
/** Stands for "src/" in an import that leaves its room or its feature. */
const ALIAS = '@/'

const STATIC_IMPORT = /^(?:import|export)\s+(type\s)?(?:[\w\s{},*$]+\sfrom\s+)?'([^']+)'/gm
const LAZY_IMPORT = /\bimport\('([^']+)'\)/g
const BLOCK_COMMENT = /^\s*\/\*[^]*?\*\//gm

/**
 * Says what is wrong with the imports of these files, and what to do instead.
 * @param {ReadonlyMap<string, string>} files texts by path: "src/base/log.ts"
 * @returns {string[]}
 */
export function checkRooms(files) {
  /** @type {string[]} */
  const problems = []
  /** @type {Graph} */
  const fileGraph = new Map()
  /** @type {Graph} */
  const featureGraph = new Map()
  for (const [file, text] of files) {
    for (const { source, typeOnly } of importsOf(text)) {
      const target = targetOf(files, file, source)
      const problem = importProblem(file, target) || spellingProblem(file, source, target)
      if (problem) problems.push(`${file} imports ${target}: ${problem}`)
      if (!typeOnly && files.has(target)) link(fileGraph, file, target)
      const [feature, other] = [featureOf(file), featureOf(target)]
      if (feature && other && feature !== other) link(featureGraph, feature, other)
    }
  }
  for (const circle of circlesOf(featureGraph)) {
    problems.push(`Features import each other in a circle: ${circle}. Move what both need to ui/, records/ or model/.`)
  }
  for (const circle of circlesOf(fileGraph)) {
    problems.push(`Files import each other in a circle: ${circle}. Move what both need into a file of its own.`)
  }
  return problems
}

/** @param {string} text */
function importsOf(text) {
  return [
    ...[...text.matchAll(STATIC_IMPORT)].map(([, type, source = '']) => ({ source, typeOnly: type !== undefined })),
    ...[...text.replace(BLOCK_COMMENT, '').matchAll(LAZY_IMPORT)].map(([, source = '']) => ({
      source,
      typeOnly: false,
    })),
  ]
}

/**
 * The path of the imported file, or the name of a package.
 * @param {ReadonlyMap<string, string>} files
 * @param {string} file
 * @param {string} source as the import names it
 */
function targetOf(files, file, source) {
  if (source.startsWith(ALIAS)) return findFile(files, posix.join('src', source.slice(ALIAS.length)))
  return source.startsWith('.') ? findFile(files, posix.join(posix.dirname(file), source)) : source
}

/**
 * @param {ReadonlyMap<string, string>} files
 * @param {string} path as the import names it, without the ending or the "index" of a folder
 */
function findFile(files, path) {
  return ['', '.ts', '/index.ts'].map(ending => path + ending).find(file => files.has(file)) ?? path
}

/**
 * @param {string} file
 * @param {string} target a path, or the name of a package
 */
function importProblem(file, target) {
  const [room, other] = [roomOf(file), roomOf(target)]
  if (/^vant(\/|$)/.test(target) && room !== 'phone' && room !== 'ui')
    return 'Vant stays behind phone/ and ui/. Use a component or a service of theirs, or add one there.'
  if (file.startsWith('server/'))
    return other && other !== 'base' && other !== 'model' ? 'the server shares only model/ and base/ with the app.' : ''
  if (/^(server|e2e|tools)\//.test(target)) return 'the app imports nothing from outside of src/.'
  if (!room || !other || rank(other) <= rank(room)) return ''
  return `${room}/ comes before ${other}/. Move what both need down, or let the caller hand it in.`
}

/**
 * @param {string} file
 * @param {string} source
 * @param {string} target
 */
function spellingProblem(file, source, target) {
  const leaves = roomOf(file) !== roomOf(target) || featureOf(file) !== featureOf(target)
  if (!source.startsWith('.') || !roomOf(target) || !leaves) return ''
  return `it leaves its room, so write it as "${target.replace('src/', ALIAS)}".`
}

/** @param {string} path */
function roomOf(path) {
  const [top, room, inner] = path.split('/')
  if (top === 'src') return inner === undefined ? ENTRY : room
}

/** @param {string} room */
function rank(room) {
  return room === ENTRY ? ROOMS.length : ROOMS.indexOf(room)
}

/** @param {string} path */
function featureOf(path) {
  return path.match(/^src\/features\/([^/]+)\//)?.[1]
}

/**
 * @typedef {Map<string, Set<string>>} Graph
 * @param {Graph} graph
 * @param {string} from
 * @param {string} to
 */
function link(graph, from, to) {
  graph.set(from, (graph.get(from) ?? new Set()).add(to))
}

/** @param {Graph} graph */
function circlesOf(graph) {
  /** @type {string[]} */
  const circles = []
  /** @type {Set<string>} */
  const done = new Set()
  /** @type {string[]} */
  const path = []
  const visit = (/** @type {string} */ node) => {
    const at = path.indexOf(node)
    if (at >= 0) circles.push([...path.slice(at), node].join(' → '))
    if (at >= 0 || done.has(node)) return
    path.push(node)
    graph.get(node)?.forEach(visit)
    path.pop()
    done.add(node)
  }
  for (const node of graph.keys()) visit(node)
  return circles
}

async function readSources() {
  const folders = ['src', 'server']
  const found = await Promise.all(
    folders.map(async folder => (await readdir(folder, { recursive: true })).map(file => join(folder, file))),
  )
  const sources = found.flat().filter(file => /\.(ts|vue)$/.test(file) && !file.endsWith('.d.ts'))
  const texts = await Promise.all(sources.map(file => readFile(file, 'utf8')))
  return new Map(sources.map((file, i) => [file.replaceAll('\\', '/'), texts[i] ?? '']))
}

if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href) {
  const problems = checkRooms(await readSources())
  problems.forEach(problem => console.error(problem))
  process.exitCode = problems.length > 0 ? 1 : 0
}
