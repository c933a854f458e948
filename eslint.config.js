import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import { defineConfig } from 'eslint/config'
import ts from 'typescript-eslint'
import { layers } from './scripts/layers.js'

export default defineConfig(
  { ignores: ['dist', 'public'] },
  ts.configs.recommended,
  vue.configs['flat/recommended'],
  { files: ['**/*.vue'], languageOptions: { parserOptions: { parser: ts.parser } } },
  {
    files: ['src/**/*.{ts,vue}'],
    plugins: { layers },
    rules: { 'layers/down': 'error' },
  },
  {
    rules: {
      // functions may stand below the return, constants never get a value there
      'no-unreachable': 'error',
      'vue/multi-word-component-names': 'off',
      'vue/no-mutating-props': ['error', { shallowOnly: true }],
      // an undeclared event also arrives as a native one, so its hosts would hear it twice
      'vue/require-explicit-emits': 'error',
    },
  },
  {
    files: ['src/**/*.{ts,vue}'],
    ignores: ['src/component/Popup.vue'],
    rules: {
      'no-restricted-imports': [
        'error',
        {
          paths: [
            {
              name: 'vant',
              importNames: ['Popup', 'ActionSheet'],
              message: 'src/component/Popup.vue is the one that the back key closes.',
            },
          ],
        },
      ],
    },
  },
  prettier,
)
