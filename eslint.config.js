/*
 * Sets the lint rules: the recommended ones for TypeScript and Vue, and two of the project's own.
 * One keeps imports pointing down the layers, the other keeps the reading of the time in a single
 * file of src.
 */
import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import typescript from 'typescript-eslint'

/** From the top to the bottom: a layer uses only those below it. */
const layers = ['app', 'pages', 'features', 'blocks', 'components', 'common', 'platform']

/**
 * Matches new Date() and Date.now(), which read the clock; new Date(value) is allowed.
 */
const clock =
  "NewExpression[callee.name='Date'][arguments.length=0], CallExpression[callee.object.name='Date'][callee.property.name='now']"

/**
 * Each layer gets a block that forbids the ones before it and the server: blocks/ may not import
 * app, pages or features. Prettier stays last to switch off formatting rules set above.
 */
export default typescript.config(
  { ignores: ['dist', '.cache', 'test-results'] },
  ...typescript.configs.recommended,
  ...vue.configs['flat/recommended'],
  {
    languageOptions: { parserOptions: { parser: typescript.parser } },
    rules: {
      'vue/multi-word-component-names': 'off',
      'vue/require-default-prop': 'off',
      'no-console': ['error', { allow: ['warn', 'error', 'log'] }],
      '@typescript-eslint/no-explicit-any': 'error',
    },
  },
  ...layers.map((layer, place) => ({
    files: [`src/${layer}/**`],
    rules: {
      'no-restricted-imports': [
        'error',
        {
          patterns: [
            {
              group: [...layers.slice(0, place), 'server'].flatMap((above) => [
                `@/${above}/**`,
                `**/${above}/**`,
              ]),
              message: `${layer}/ uses only the layers below it.`,
            },
          ],
        },
      ],
    },
  })),
  {
    files: ['src/**'],
    ignores: ['src/platform/clock.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        { selector: clock, message: 'now() of platform/clock knows the time.' },
      ],
    },
  },
  prettier,
)
