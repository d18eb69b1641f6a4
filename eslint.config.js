import ts from 'typescript-eslint'
import vue from 'eslint-plugin-vue'

/** What a folder may import: only what stands below it. */
const floors = {
  lib: ['shell', 'kit', 'refer'],
  kit: ['shell', 'refer'],
  refer: ['shell'],
}

export default ts.config(
  { ignores: ['dist', 'src/components.d.ts'] },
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
  ...Object.entries(floors).map(([folder, above]) => ({
    files: [`src/${folder}/**`],
    rules: {
      'no-restricted-imports': ['error', { patterns: above.map(name => ({ group: [`**/${name}/**`] })) }],
    },
  })),
  { files: ['scripts/**', 'demo/**', 'e2e/**'], rules: { 'no-console': 'off' } },
)
