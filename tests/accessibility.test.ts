/*
 * Runs axe-core in the pages of one application that all tests share, and fails with a line for
 * each serious obstacle. `expectForEverybody` puts the checker into a page, judges it in the light
 * theme, then its contrast in the dark one, and goes back to light for the next screen. The tests
 * depend on their order: the first signs out and in again and leaves the new desk in `page`, which
 * the others use.
 */
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type * as Axe from 'axe-core'
import type { Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { borrowApplication, type Application } from './application'
import { signIn } from './signIn'

/**
 * Read as text because it has to be run inside each page, not in the test's own process.
 */
const axe = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8')

let application: Application
let page: Page
beforeAll(async () => {
  application = await borrowApplication({ agreed: true, conversations: 3, olderTurns: 5 })
  page = await application.page(/#\/?desk/)
})
afterAll(() => application.close())

/** What would keep people from using a page, one line each. */
async function obstacles(shown: Page, rules: Partial<Axe.RunOptions> = {}): Promise<string[]> {
  const options: Axe.RunOptions = { ...rules, resultTypes: ['violations'] }
  return shown.evaluate(async (options) => {
    // colours are judged when they have settled: one that changes may let others follow
    const nextFrame = () => new Promise(requestAnimationFrame)
    // Animations that repeat for ever are left out: their `finished` never settles, and the wait
    // below would not end.
    const moving = () =>
      document
        .getAnimations()
        .filter(({ playState, effect }) => playState === 'running' && effect?.getTiming().iterations !== Infinity)
    // Ends after quiet frames in a row. Any movement sets the count back, so what starts as a
    // consequence of another change is waited for as well; after the last movement two more quiet
    // frames are needed.
    for (let still = 0; still < 3; still++) {
      await nextFrame()
      const current = moving()
      if (current.length > 0) still = 0
      // A cancelled animation rejects its promise, which must not end the check.
      await Promise.allSettled(current.map(({ finished }) => finished))
    }
    const { axe: judge } = window as Window & { axe?: typeof Axe }
    const { violations } = await judge!.run(document, options)
    return violations
      .filter(({ id, impact }) => impact === 'serious' || impact === 'critical' || id === 'page-has-heading-one')
      .flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html.slice(0, 160)}`))
  }, options)
}

async function showTheme(theme: 'light' | 'dark', shown: Page): Promise<void> {
  // The theme is set through the desk even when another window is judged; the next line waits
  // until that window has followed.
  await page.evaluate((chosen) => window.desktopAppearance!.set(chosen), theme)
  await shown.waitForFunction((chosen) => document.documentElement.dataset.theme === chosen, theme)
}

/** Judges a page in both themes, which differ in their colours alone. */
async function expectForEverybody(screen: string, shown = page): Promise<void> {
  // Has to come before `obstacles`, which expects `axe` on the window. A reload takes it away, so
  // it is run again for every screen.
  await shown.evaluate(axe)
  // some windows let the desktop through, whose colours nobody knows
  await shown.addStyleTag({ content: 'html, body { background: var(--ui-background) !important }' })
  expect(await obstacles(shown), screen).toEqual([])
  await showTheme('dark', shown)
  expect(await obstacles(shown, { runOnly: ['color-contrast'] }), `${screen}, dark`).toEqual([])
  await showTheme('light', shown)
}

/** The windows that are not tabs: each shows one address of the page program. */
const windows = [...readFileSync('renderer/routes.tsx', 'utf8').matchAll(/^  \{ path: '\/([\w-]+)'/gm)].map(
  ([, route]) => route!,
)

const press = (name: string) => page.getByRole('button', { name }).click()

test('the sign-in page can be used by everybody', async () => {
  // With `void` the call returns without waiting for the answer to the sign-out; the heading tells
  // when it is done.
  await page.evaluate(() => void window.pageChannel!.invoke('session:sign-out'))
  await page.getByRole('heading', { name: '欢迎使用BranticOndrel' }).waitFor()
  await expectForEverybody('the sign-in page')
  page = await signIn(application)
})

/**
 * Opened from top to bottom in one desk, and some steps need the one before: the item that opens
 * the dialog is in the account menu.
 */
const screens: [string, () => Promise<unknown>][] = [
  ['work mode', () => page.getByRole('radio', { name: '工作' }).click()],
  ['a new chat', () => page.getByRole('radio', { name: '对话' }).click()],
  [
    'a conversation',
    async () => {
      await page.getByRole('region', { name: '任务历史' }).getByRole('button').first().click()
      await page.getByRole('group', { name: '提问' }).first().waitFor()
    },
  ],
  [
    'answers with all that can stand beside them',
    async () => {
      await page.getByRole('region', { name: '任务历史' }).getByRole('button', { name: '5 条旧式回答' }).click()
      await page.getByText('第 5 问').waitFor()
    },
  ],
  ['all conversations', () => press('全部历史')],
  ['skills and connectors', () => press('技能与连接器')],
  ['the personal space', () => press('Ondrel空间')],
  ['the account menu', () => press('个人账户')],
  ['a dialog', () => page.getByRole('menuitem', { name: '意见反馈' }).click()],
]

test('every screen of the desk can be used by everybody', async () => {
  for (const [screen, open] of screens) {
    await open()
    await page.getByRole('heading', { level: 1 }).first().waitFor()
    await expectForEverybody(screen)
  }
  // The dialog would otherwise stay open over the desk for the next test.
  await page.keyboard.press('Escape')
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  await expectForEverybody('the title bar', await application.page(/index\.html(#\/)?$/))
})

test('every other window can be used by everybody', async () => {
  const desk = new URL(page.url()).hash
  const show = async (hash: string) => {
    // Changing the address this way loads nothing, so the reload is what starts the page program
    // at the new route.
    await page.evaluate((wanted) => history.replaceState(null, '', wanted), hash)
    await page.reload()
  }
  try {
    for (const route of windows) {
      await show(`#/${route}`)
      const heading = page.getByRole('heading', { level: 1 }).first()
      // Names the route in the failure, where a bare timeout would not tell which window it was.
      await heading.waitFor().catch(() => expect.fail(`"${route}" has no heading`))
      await expectForEverybody(route)
    }
  } finally {
    // Also after a failure the desk gets its own address back.
    await show(desk)
  }
})
