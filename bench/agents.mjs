/** What the agent center costs with few and with many agents: until it shows, and a keystroke once all are listed. */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build } from '../scripts/prepare.mjs'
import { signIn, startWith, until, withPage } from './application.mjs'
import { showTime, slowestKey } from './lists.mjs'
import { middle } from './middle.mjs'

const ROUNDS = 9
const [FEW, MANY] = [10, 1000]
const READY = '为你推荐'
/** In what nearly all agents tell of themselves. */
const COMMON = '变得简单一点'

/** Starts the application with so many agents in the market and hands over the page that shows them. */
async function withAgents(agents, look) {
  const folder = mkdtempSync(join(tmpdir(), 'bench-agents-'))
  await withPage(startWith(folder), /#\/desk/, async (desk) => {
    await signIn(desk, { agents })
    await desk.evaluate(() => window.pageChannel.invoke('open:agent-center'))
    const pages = () => desk.context().pages()
    await look(await until(async () => pages().find((page) => page.url().includes('botcenter'))))
  })
  rmSync(folder, { recursive: true, force: true })
}

/** Scrolls through all agents, so that the page has them. Answers how many there are. */
async function listAll(page) {
  const search = page.getByRole('searchbox')
  await search.fill(COMMON)
  await search.press('Enter')
  await page.getByText(COMMON).first().waitFor()
  return page.evaluate(async () => {
    const main = document.querySelector('main')
    const count = () => main.querySelectorAll('button img').length
    let known = 0
    // nothing more within three seconds: that was all
    for (let tries = 0; tries < 30; tries++) {
      main.scrollTop = main.scrollHeight
      await new Promise((resolve) => setTimeout(resolve, 100))
      if (count() > known) tries = 0
      known = count()
    }
    main.scrollTop = 0
    return count()
  })
}

/** Rows of the report. Both applications run side by side and by turns. */
export async function measureAgents() {
  build()
  const times = { few: [], many: [] }
  const keys = []
  let listed = 0
  await withAgents(FEW, (few) =>
    withAgents(MANY, async (many) => {
      for (let round = 0; round < ROUNDS; round++) {
        times.few.push(await showTime(few, READY))
        times.many.push(await showTime(many, READY))
      }
      listed = await listAll(many)
      for (let round = 0; round < 3; round++) keys.push(await slowestKey(many))
    }),
  )
  const [few, many, key] = [times.few, times.many, keys].map(middle)
  return [
    ['Agent center with 10 agents shown', `${few.toFixed(0)} ms`, ''],
    ['Agent center with 1,000 agents shown', `${many.toFixed(0)} ms`, many <= 1.5 * few],
    [`Slowest keystroke over ${listed} listed agents`, `${key.toFixed(0)} ms`, key <= 50 && listed > 900],
  ]
}
