import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { projectDir } from '../project'

/** A web page of the server itself, in the look of the app. */
export async function readPage(name: string): Promise<string> {
  const files = [`server/${name}`, 'src/ui/styles/tokens.css', 'src/ui/styles/blocks.css']
  const [page, ...styles] = await Promise.all(files.map(file => readFile(join(projectDir, file), 'utf8')))
  return page!.replace('/* styles of the app */', () => styles.join('\n'))
}
