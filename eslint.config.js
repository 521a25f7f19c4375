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
          selector: 'CallExpression[callee.name=/^(apiRequest|authApiRequest|publicApiGet)$/]:not([typeArguments])',
          message: 'Name the type of the answer; <unknown> when nothing reads it.',
        },
      ],
    },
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
