import { execFileSync } from 'node:child_process'
import react from '@vitejs/plugin-react'
import { playwright } from '@vitest/browser-playwright'
import { defineConfig } from 'vitest/config'

const chromium = process.env.CHROMIUM || execFileSync('which', ['chromium'], { encoding: 'utf8' }).trim()

export default defineConfig({
  test: {
    projects: [
      {
        test: {
          name: 'rules',
          include: ['{main,bridge,shared,service,desktop,renderer}/**/*.test.ts'],
        },
      },
      {
        plugins: [react()],
        // known beforehand, else a new dependency reloads a running test
        optimizeDeps: {
          entries: ['renderer/index.tsx', 'renderer/**/*.test.tsx'],
          include: ['js-base64', 'qrcode', 'zustand/vanilla'],
        },
        test: {
          name: 'pages',
          include: ['renderer/**/*.test.tsx'],
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            instances: [{ browser: 'chromium' }],
            provider: playwright({ launchOptions: { executablePath: chromium } }),
          },
        },
      },
      { test: { name: 'journeys', include: ['tests/**/*.test.ts'], testTimeout: 60_000, hookTimeout: 60_000 } },
    ],
  },
})
