/** Once for a whole run of the journeys: a build of the app as it is now, and a server that they share. */
import { cp, mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { TestProject } from 'vitest/node'
import { build } from '../../tools/build.mjs'
import { prepareDemoData, startAppServer } from './server'
import { openSessionDesk } from './session-desk'

declare module 'vitest' {
  interface ProvidedContext {
    /** The folder of this run: the build in "app", one data folder for each server. */
    runDir: string
    appUrl: string
    sessionDeskUrl: string
  }
}

export default async function setup(project: TestProject): Promise<() => Promise<void>> {
  const runDir = await mkdtemp(join(tmpdir(), 'tarnwell-'))
  const removeRunDir = () => rm(runDir, { recursive: true, force: true })
  try {
    const appDir = join(runDir, 'app')
    if (process.env.BUILT_APP) await cp(process.env.BUILT_APP, appDir, { recursive: true })
    else await build(appDir)
    await prepareDemoData(runDir)
    const server = await startAppServer(runDir, { signInAlerts: false })
    const desk = await openSessionDesk(server)
    project.provide('runDir', runDir)
    project.provide('appUrl', server.url)
    project.provide('sessionDeskUrl', desk.url)
    return async () => {
      desk.close()
      await server.stop()
      await removeRunDir()
    }
  } catch (error) {
    await removeRunDir()
    throw error
  }
}
