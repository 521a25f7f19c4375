import { expect, test } from 'vitest'
import { checkRooms } from './rooms.mjs'

test.each<[string, Record<string, string>, string | null]>([
  ['down is allowed', { 'src/ui/A.vue': `import { a } from '@/base/a'`, 'src/base/a.ts': '' }, null],
  ['up is not', { 'src/base/a.ts': `import A from '@/ui/A.vue'` }, 'base/ comes before ui/'],
  ['nor by a relative path', { 'src/base/a.ts': `import A from '../ui/A.vue'` }, 'base/ comes before ui/'],
  ['another room by the alias', { 'src/ui/A.vue': `import { a } from '../base/a'` }, 'write it as "@/base/a"'],
  ['not for a type', { 'src/base/a.ts': `import type { A } from '@/api/a'` }, 'base/ comes before api/'],
  ['nor on several lines', { 'src/base/a.ts': `import {\n  a,\n  b,\n} from '@/api/a'` }, 'base/ comes before api/'],
  ['nor on first use', { 'src/ui/A.vue': `  () => import('@/features/x/X.vue')` }, 'ui/ comes before features/'],
  ['nor passed on', { 'src/base/a.ts': `export * from '@/api/a'` }, 'base/ comes before api/'],
  ['nobody imports the entries', { 'src/dev/A.vue': `import { a } from '@/pages'` }, 'dev/ comes before src/'],
  ['entries import everything', { 'src/main.ts': `import { a } from './pages'\nimport '@/dev/a'` }, null],
  ['Vant behind ui', { 'src/features/x/X.vue': `import { Button } from 'vant'` }, 'Vant stays behind'],
  ['Vant in ui', { 'src/ui/A.vue': `import Button from 'vant/es/button'` }, null],
  ['server and model', { 'server/a.ts': `import { a } from '@/model/a'\nimport './b'` }, null],
  ['server and app', { 'server/a.ts': `import { a } from '@/api/a'` }, 'the server shares only'],
  ['app and server', { 'src/api/a.ts': `import { a } from '../../server/a'` }, 'nothing from outside'],
  [
    'a feature on the road of another',
    {
      'src/features/home/a.ts': `import '@/features/chat/b'`,
      'src/features/chat/b.ts': '',
      'src/features/chat/c.ts': '',
    },
    null,
  ],
  [
    'a feature back to another',
    {
      'src/features/home/a.ts': `import '@/features/chat/b'`,
      'src/features/chat/c.ts': `import type { D } from '@/features/home/d'`,
    },
    'home → chat → home',
  ],
  [
    'a circle of files',
    {
      'src/base/a.ts': `import './b'`,
      'src/base/b.ts': `export { c } from './c'`,
      'src/base/c/index.ts': `import { a } from '../a'`,
    },
    'src/base/a.ts → src/base/b.ts → src/base/c/index.ts → src/base/a.ts',
  ],
  ['a circle of types', { 'src/base/a.ts': `import './b'`, 'src/base/b.ts': `import type { A } from './a'` }, null],
])('%s', (_, files, problem) => {
  const problems = checkRooms(new Map(Object.entries(files)))
  expect(problems).toEqual(problem === null ? [] : [expect.stringContaining(problem)])
})
