import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import components from 'unplugin-vue-components/vite'
import { VitePWA } from 'vite-plugin-pwa'
import { defineConfig, type ViteUserConfig } from 'vitest/config'
import app from './package.json' with { type: 'json' }
import oldest from './scripts/browsers/oldest.json' with { type: 'json' }
import { groups } from './scripts/chunks.ts'
import { demoSettings, releaseSettings, stillOfDemo, type Settings } from './scripts/settings.ts'

export default defineConfig(({ mode }) => {
  // Only the release ignores a time or a version in its address, so nothing else gets into the folder that is deployed.
  if (mode !== 'release') return configFor(demoSettings(), '.cache/app')
  const settings = releaseSettings()
  const untouched = stillOfDemo(settings)
  if (untouched.length)
    console.warn(['These settings still have the demo’s values:', ...untouched].join('\n  '))
  return configFor(settings, 'dist')
})

const configFor = (settings: Settings, outDir: string): ViteUserConfig => ({
  envDir: false,
  base: './',
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  define: {
    __APP_VERSION__: JSON.stringify(app.version),
    __SETTINGS__: settings,
    __VUE_OPTIONS_API__: false,
  },
  plugins: [
    vue(),
    components({ dirs: [], dts: false, resolvers: [VantResolver()] }),
    VitePWA({
      strategies: 'injectManifest',
      srcDir: 'src',
      filename: 'sw.ts',
      injectRegister: false,
      includeManifestIcons: false,
      injectManifest: {
        globPatterns: ['**/*.{js,css,html,png,jpg,svg,woff2,wasm}'],
        maximumFileSizeToCacheInBytes: 8 * 1024 * 1024,
        rollupFormat: 'iife',
      },
      integration: { configureCustomSWViteBuild: (config) => void (config.logLevel = 'warn') },
      manifest: {
        name: '沧屿澜岫助手',
        short_name: '澜岫助手',
        lang: 'zh-CN',
        display: 'standalone',
        theme_color: '#F43F3B',
        background_color: '#F43F3B',
        // A browser tells only of these whether they are installed.
        related_applications: [settings.VITE_SIBLING_APP_ID, settings.VITE_CAMERA_APP_ID].map((id) => ({
          platform: 'play',
          url: '',
          id,
        })),
        icons: [{ src: 'static/icon.png', sizes: '512x512', type: 'image/png', purpose: 'any' }],
      },
    }),
  ],
  // Else everybody in the network could read the media server's secret and the certificate's key while one develops.
  server: { fs: { allow: ['index.html', 'src', 'node_modules'] } },
  // While developing, every package or control that is met for the first time would start the app anew, at its login page.
  optimizeDeps: { entries: ['src/main.ts', 'src/pages/**/*.vue'], exclude: ['vant'] },
  build: {
    outDir,
    // Syntax and styles are rewritten for these; what can't be, `npm run browsers` finds. index.html turns older ones away.
    target: Object.entries(oldest).map(([browser, version]) => browser + version),
    rolldownOptions: { output: { codeSplitting: { groups } } },
    chunkSizeWarningLimit: 1200,
  },
  test: {
    testTimeout: 30_000,
    projects: [
      {
        extends: true,
        test: { name: 'server', include: ['{server,room-server,scripts}/**/*.test.{ts,mjs}'] },
      },
      {
        extends: true,
        test: {
          name: 'app',
          include: ['src/**/*.test.ts'],
          environment: 'happy-dom',
          // Rules are tested without a screen: the components that their tables name are never drawn.
          alias: [{ find: /^(.*\.vue|vant(\/.*)?)$/, replacement: '/tests/no-screen.ts' }],
        },
      },
    ],
  },
})
