import { execFileSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import react from '@vitejs/plugin-react'
import { playwright } from '@vitest/browser-playwright'
import type { Plugin } from 'vite'
import { defineConfig } from 'vitest/config'
import { BaseSequencer, type TestSpecification } from 'vitest/node'
import { ADDRESS_BAR_PAGES } from './desktop/chromium/addressBar'
import { clipboardCommands } from './tests/clipboard'

const chromium = process.env.CHROMIUM || execFileSync('which', ['chromium'], { encoding: 'utf8' }).trim()

/**
 * Without times of an earlier run large files go first. These are small and take longest: begun last, they would keep all
 * others waiting.
 */
const LONGEST = /\/(accessibility|films|longWords|longBlocks)\.test\.tsx?$/
const isLongest = ({ moduleId }: TestSpecification): boolean => LONGEST.test(moduleId)

/** The local service reads its samples as text, as its bundle has them. */
const sampleTexts: Plugin = {
  name: 'sample-texts',
  enforce: 'pre',
  load: (id) => (id.endsWith('.txt') ? `export default ${JSON.stringify(readFileSync(id, 'utf8'))}` : undefined),
}

class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const sorted = await super.sort(files)
    return [...sorted.filter(isLongest), ...sorted.filter((file) => !isLongest(file))]
  }
}

export default defineConfig({
  test: {
    sequence: { sequencer: LongestFirst },
    projects: [
      {
        plugins: [sampleTexts],
        test: {
          name: 'rules',
          globalSetup: 'tests/buildService.ts',
          // a busy machine is slow, not wrong
          testTimeout: 30_000,
          hookTimeout: 60_000,
          include: ['{main,bridge,shared,service,desktop,renderer,rtc}/**/*.test.ts', 'scripts/*.test.mjs'],
          exclude: ['{main,rtc}/**/*.page.test.ts', 'rtc/journeys/**'],
        },
      },
      {
        plugins: [react()],
        // known beforehand, else a new dependency reloads a running test
        optimizeDeps: {
          entries: ['renderer/program.tsx', 'renderer/**/*.worker.ts', 'renderer/**/*.test.tsx'],
          include: ['chardet', 'js-base64', 'qrcode', 'zustand/vanilla'],
        },
        test: {
          name: 'pages',
          setupFiles: 'tests/emptyStorages.ts',
          // a busy machine is slow, not wrong
          testTimeout: 30_000,
          expect: { poll: { timeout: 20_000 } },
          include: ['renderer/**/*.test.tsx', '{main,rtc}/**/*.page.test.ts'],
          browser: {
            enabled: true,
            commands: clipboardCommands,
            headless: true,
            screenshotFailures: false,
            instances: [{ browser: 'chromium' }],
            provider: playwright({
              launchOptions: {
                executablePath: chromium,
                // a camera, microphones and speakers on machines that have none
                args: [
                  '--use-fake-device-for-media-stream',
                  '--use-fake-ui-for-media-stream',
                  `--disable-features=${ADDRESS_BAR_PAGES.join()}`,
                ],
              },
            }),
          },
        },
      },
      {
        test: {
          name: 'journeys',
          // a worker lends its application to many files: see borrowApplication
          isolate: false,
          include: ['{tests,rtc/journeys}/**/*.test.ts'],
          // for what hangs: each wait has a limit of its own
          testTimeout: 120_000,
          hookTimeout: 120_000,
          // as long as Playwright waits
          expect: { poll: { timeout: 30_000 } },
        },
      },
    ],
  },
})
