import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { BaseSequencer, type TestSpecification } from 'vitest/node'
import { contentPolicy } from './tools/content-policy-plugin.mjs'
import { firstVisit } from './tools/first-visit-plugin.mjs'
import { messages } from './tools/messages-plugin.mjs'
import { serviceWorker } from './tools/worker-plugin.mjs'

/** The longest first, so that all processes end together. Before a first run only the size of a file tells of that. */
class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const walksAllPages = ({ moduleId }: TestSpecification) => moduleId.includes('/every-page/')
    const sorted = await super.sort(files)
    return [...sorted.filter(walksAllPages), ...sorted.filter(file => !walksAllPages(file))]
  }
}

export default defineConfig({
  plugins: [vue({ features: { optionsAPI: false } }), messages(), firstVisit(), contentPolicy(), serviceWorker()],
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  build: {
    // Phones of the last four years.
    target: ['chrome111', 'safari16.2', 'firefox115'],
    rolldownOptions: {
      output: {
        codeSplitting: {
          groups: [
            // What seldom changes keeps its name, so that a new version of a page does not fetch it again.
            { name: 'vue', test: /node_modules\/@?vue\//, priority: 2 },
            // Each file costs a slow phone some milliseconds, so what every start needs is in few of them.
            { name: 'start', tags: ['$initial'], priority: 1 },
            // With all that it imports, but nothing that it loads by import().
            { name: 'home', test: /\/features\/home\/HomePage\.vue$/ },
            // One sheet for all other pages: a browser styles every open page anew with each sheet that comes.
            { name: 'pages', test: /\.css$/ },
            { name: 'shared', test: /\/src\//, minShareCount: 6 },
          ],
        },
      },
    },
  },
  test: {
    // PAGES can leave a file of the walk through every page without a test.
    passWithNoTests: Boolean(process.env.PAGES),
    sequence: { sequencer: LongestFirst },
    projects: [
      {
        extends: true,
        // Each file has modules of its own, in a fifth of the time that a process of its own would take.
        test: {
          name: 'unit',
          // A walk takes the app and the server's rules through many chances, without a browser.
          include: ['{src,tools}/**/*.test.ts', 'e2e/**/*.walk.ts'],
          setupFiles: 'src/phone/testing/navigator.ts',
          testTimeout: 30_000,
          pool: 'vmThreads',
        },
      },
      {
        extends: true,
        // The files of a process share the server's code, which takes longer to load than most of them to run.
        test: { name: 'server', include: ['server/**/*.test.ts'], testTimeout: 30_000, isolate: false },
      },
      {
        extends: true,
        test: {
          name: 'journeys',
          include: ['e2e/**/*.test.ts'],
          globalSetup: 'e2e/support/setup.ts',
          // A journey keeps about one core busy, and the app's server and browser need some as well.
          maxWorkers: '75%',
          // A run of all projects wants to know which one goes last.
          sequence: { groupOrder: 1 },
          // The files of a process share its browser and the server's code.
          isolate: false,
          testTimeout: 180_000,
          hookTimeout: 90_000,
          expect: { poll: { timeout: 20_000 } },
        },
      },
    ],
  },
})
