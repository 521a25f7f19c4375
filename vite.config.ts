import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { contentPolicy } from './tools/content-policy-plugin.mjs'
import { firstVisit } from './tools/first-visit-plugin.mjs'
import { messages } from './tools/messages-plugin.mjs'
import { serviceWorker } from './tools/worker-plugin.mjs'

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
    projects: [
      { extends: true, test: { name: 'unit', include: ['{src,server,tools}/**/*.test.ts'], testTimeout: 30_000 } },
      {
        extends: true,
        test: {
          name: 'journeys',
          include: ['e2e/**/*.test.ts'],
          globalSetup: 'e2e/support/setup.ts',
          // A journey keeps about two cores busy.
          maxWorkers: 4,
          // A run of both projects wants to know which one goes first.
          sequence: { groupOrder: 1 },
          isolate: false,
          testTimeout: 180_000,
          hookTimeout: 90_000,
          expect: { poll: { timeout: 20_000 } },
        },
      },
    ],
  },
})
