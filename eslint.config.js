/** Rules that catch faults. Looks are settled by prettier, and what types can tell by "vue-tsc". */
import vue from 'eslint-plugin-vue'
import { defineConfig } from 'eslint/config'
import ts from 'typescript-eslint'

/** What belongs to the browser and not to an element that a component renders itself. */
const BROWSER_GLOBALS = `
  window document navigator location history screen matchMedia addEventListener removeEventListener
  localStorage sessionStorage indexedDB caches fetch XMLHttpRequest WebSocket EventSource BroadcastChannel
  Notification MediaRecorder AudioContext Audio Image FileReader alert confirm prompt open
`

/**
 * What has no English: the pages that the page table marks as Chinese, the workbench, and the pages that say so with
 * an InChineseNote.
 */
const IN_CHINESE = [
  'src/features/account/profile/{EnrollmentInfoPage,GuardianPassport}.vue',
  'src/features/content-admin/AdminHubPage.vue',
  'src/features/learners/{IdCardAppealPage.vue,admin/**}',
  'src/features/operations/{app-update,orders,packing,question-banks}/**',
  'src/features/promotion/{Admin*,admin/**}',
  'src/features/travel/{Travel*.vue,advice/**}',
  'src/features/user-admin/{Admin*,agents/**,roles/**,users/**}',
  'src/features/workbench/**',
]

/** A text that people read stands in the message tables, in both languages. */
const haveKeys = {
  /** @param {import('eslint').Rule.RuleContext} context */
  create(context) {
    /** @param {any} node */
    function check(node) {
      const text = node.value?.raw ?? node.value
      if (typeof text === 'string' && /\p{Script=Han}/u.test(text))
        context.report({ node, message: 'Give this text a key in src/locale/messages/, with its English beside it.' })
    }
    const script = { Literal: check, TemplateElement: check }
    const { defineTemplateBodyVisitor } = context.sourceCode.parserServices
    return defineTemplateBodyVisitor?.({ ...script, VText: check, VLiteral: check }, script) ?? script
  },
}

export default defineConfig(
  { ignores: ['dist', 'data', '.cache'] },
  ts.configs.base,
  vue.configs['flat/essential'],
  {
    rules: {
      '@typescript-eslint/no-explicit-any': 'error',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
      'no-constant-binary-expression': 'error',
      'no-misleading-character-class': 'error',
      'no-self-compare': 'error',
      'no-unsafe-finally': 'error',
    },
  },
  {
    files: ['**/*.ts', '**/*.vue'],
    languageOptions: { parserOptions: { projectService: true, extraFileExtensions: ['.vue'] } },
    rules: { '@typescript-eslint/no-floating-promises': 'error' },
  },
  {
    files: ['src/**'],
    ignores: ['**/*.test.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          // A call of `model/<subject>/calls.ts` brings its type along.
          selector:
            'CallExpression:not([typeArguments]):matches([callee.name="publicApiGet"], [callee.name=/^(apiRequest|authApiRequest)$/][arguments.0.type="ObjectExpression"])',
          message: 'Name the type of the answer; <unknown> when nothing reads it.',
        },
        {
          selector: 'Literal[regex.pattern=/[(][?]<[=!]/]',
          message: 'iPhones before iOS 16.4 refuse an expression that looks behind.',
        },
      ],
    },
  },
  {
    files: ['src/features/**', 'src/ui/**'],
    ignores: ['**/*.test.ts', ...IN_CHINESE],
    plugins: { texts: { rules: { 'have-keys': haveKeys } } },
    rules: { 'texts/have-keys': 'error' },
  },
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: ts.parser } },
    rules: { 'vue/multi-word-component-names': 'off', 'vue/no-v-html': 'error' },
  },
  {
    files: ['src/**'],
    ignores: ['src/phone/**', 'src/dev/**', 'src/main.ts'],
    rules: {
      'no-restricted-globals': [
        'error',
        {
          checkGlobalObject: true,
          globals: BROWSER_GLOBALS.trim()
            .split(/\s+/)
            .map(name => ({ name, message: 'Only src/phone/ touches the browser. Use a service of it, or add one.' })),
        },
      ],
    },
  },
)
