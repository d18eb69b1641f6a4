/*
 * Turns the layering of the folders under src into lint errors, beside general rules for
 * TypeScript and Vue. The table of floors says what a folder may use, and a block of rules is made
 * from it for each folder on disk. Further blocks keep browser functions such as localStorage
 * inside src/platform and tests. Order counts: where two blocks set the same rule for a file the
 * later one wins, which is how scripts, demo and e2e get the console back.
 */
import { readdirSync } from 'node:fs'
import ts from 'typescript-eslint'
import vue from 'eslint-plugin-vue'

/** The floors of the house, and what each of them uses. */
const uses = {
  platform: [],
  lib: ['platform'],
  shell: ['lib', 'platform'],
  kit: ['lib'],
  bills: ['kit', 'lib'],
  refer: ['kit', 'lib'],
}
/**
 * Read at lint time from the working directory, so a new folder is covered at once, and ESLint has
 * to run from the project root.
 */
const folders = readdirSync('src', { withFileTypes: true })
  .filter(entry => entry.isDirectory())
  .map(({ name }) => name)
/**
 * A folder without an entry, such as Accounts, may use these four, but not shell, platform or
 * another folder like itself.
 */
const usedBy = folder => uses[folder] ?? ['bills', 'kit', 'refer', 'lib']

/** Browser functions that a native shell replaces. */
const PHONE = [
  ...['localStorage', 'sessionStorage', 'indexedDB', 'caches', 'cookieStore'],
  ...['navigator', 'clientInformation', 'history', 'location', 'visualViewport', 'screen'],
  ...['Notification', 'BarcodeDetector', 'PasswordCredential', 'open'],
]
/**
 * window.localStorage would get past a ban on the bare name, so these objects are paired with the
 * names above: 5 times 15 makes 75 entries.
 */
const GLOBALS = ['window', 'globalThis', 'self', 'top', 'parent']
const reason = 'What the phone gives comes through src/platform.'

export default ts.config(
  { ignores: ['dist'] },
  ...ts.configs.recommended,
  ...vue.configs['flat/essential'],
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: ts.parser } },
  },
  {
    rules: {
      'vue/multi-word-component-names': 'off',
      'no-console': 'error',
      eqeqeq: 'error',
      'vue/no-v-html': 'error',
    },
  },
  ...folders.map(folder => {
    const banned = folders.filter(other => other !== folder && !usedBy(folder).includes(other))
    // With lib banned, '../lib/dates' and '../../lib' match, while '../library' passes because a
    // slash or the end must follow the name.
    const regex = `^(\\.\\./)+(${banned.join('|')})(/|$)`
    const message = `src/${folder} uses ${usedBy(folder).join(', ') || 'no other folder'}.`
    // Bills and folders without an entry get a second pattern below: '../kit' passes,
    // '../kit/form/form' does not.
    const patterns = [{ regex, message }]
    // Folders of definitions.
    if (folder === 'bills' || !(folder in uses))
      patterns.push({ regex: '^(\\.\\./)+kit/', message: 'Every word of the kit comes from src/kit itself.' })
    return {
      files: [`src/${folder}/**`],
      // A test may set up more of the house than what it tests.
      ignores: ['**/*.test.ts'],
      rules: {
        'no-restricted-imports': ['error', { patterns }],
        'no-restricted-syntax': [
          'error',
          { selector: `ImportExpression > Literal[value=/${regex.replaceAll('/', '\\/')}/]`, message },
        ],
      },
    }
  }),
  {
    files: ['src/**'],
    ignores: ['src/platform/**', '**/*.test.ts'],
    rules: {
      'no-restricted-globals': ['error', ...PHONE.map(name => ({ name, message: reason }))],
      'no-restricted-properties': [
        'error',
        ...GLOBALS.flatMap(object => PHONE.map(property => ({ object, property, message: reason }))),
        { object: 'document', property: 'cookie', message: reason },
        { object: 'document', property: 'location', message: reason },
        { object: 'document', property: 'execCommand', message: reason },
      ],
    },
  },
  { files: ['scripts/**', 'demo/**', 'e2e/**'], rules: { 'no-console': 'off' } },
)
