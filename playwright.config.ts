import { defineConfig } from '@playwright/test'

// The stand-in lives in the time zone of its process, which is to be that of the phones.
process.env.TZ = 'Asia/Shanghai'

export default defineConfig({
  testDir: 'tests',
  outputDir: 'test-results',
  fullyParallel: true,
  workers: '75%',
  forbidOnly: !!process.env.CI,
  retries: 0,
  timeout: 60_000,
  expect: { timeout: 7_000 },
  reporter: process.env.CI ? 'dot' : 'line',
  use: {
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    actionTimeout: 20_000,
    locale: 'zh-CN',
    timezoneId: process.env.TZ,
    serviceWorkers: 'block',
    geolocation: { latitude: 26.1, longitude: 104.2 },
    permissions: ['geolocation', 'camera', 'microphone'],
    launchOptions: {
      executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium-headless-shell',
      args: [
        '--use-fake-ui-for-media-stream',
        '--use-fake-device-for-media-stream=device-count=3',
        '--disable-quic',
      ],
    },
  },
})
