/** Starts the application, or a bare Chromium, as a person would, and finds its pages. */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { createServer } from 'node:net'
import { chromium } from 'playwright'
import { root } from '../scripts/prepare.mjs'

async function findFreePort() {
  const server = createServer().listen(0, '127.0.0.1')
  await once(server, 'listening')
  const { port } = server.address()
  server.close()
  return port
}

/** Asks again and again until there is an answer. */
export async function until(ask) {
  for (;;) {
    const answer = await ask().catch(() => undefined)
    if (answer !== undefined) return answer
    await new Promise((resolve) => setTimeout(resolve, 10))
  }
}

/** Runs a command that opens Chromium at a port, for as long as `look` needs it; answers what `look` answers. */
export async function during(command, look, environment = {}) {
  const port = await findFreePort()
  const [program, ...args] = command(port)
  const child = spawn(program, args, {
    cwd: root,
    env: { ...process.env, ...environment },
    stdio: 'ignore',
    detached: true,
  })
  const ended = once(child, 'exit')
  try {
    return await look(port)
  } finally {
    process.kill(-Number(child.pid), 'SIGINT') // as Ctrl+C does
    await ended
  }
}

/** The same with the page whose address fits. */
export const withPage = (command, fits, look, environment) =>
  during(
    command,
    async (port) => {
      const browser = await until(() => chromium.connectOverCDP(`http://127.0.0.1:${port}`))
      const [context] = browser.contexts()
      return look(await until(async () => context.pages().find((page) => fits.test(page.url()))))
    },
    environment,
  )

/** Signs the desk in to an account that is made as `settings` say. */
export async function signIn(desk, settings) {
  const origin = await until(() => desk.evaluate(() => window.desktopConfiguration?.serviceOrigin))
  const call = async (path, body) => {
    const headers = { 'Content-Type': 'application/json' }
    return (await fetch(`${origin}/control/${path}`, { method: 'POST', headers, body: JSON.stringify(body) })).json()
  }
  const account = '13800138000'
  await call('accounts', { account, agreed: true, ...settings })
  const { data: identity } = await call('sessions', { account })
  await desk.getByText('发送验证码').waitFor() // a page that still loads would miss the reload
  await desk.evaluate((session) => {
    window.pageChannel.send('session:signed-in', session)
    window.pageChannel.send('session:reload-pages')
  }, identity)
  await desk.getByText('全部历史').waitFor()
}

export const startWith = (folder) => (port) => [
  'npm',
  'start',
  '--',
  `--user-data-dir=${folder}`,
  `--remote-debugging-port=${port}`,
]
