/*
 * Starts the application as a child process and gives the tests a handle on it: its pages over the
 * debugging protocol, its output, its process and a way to run functions inside it. Calls share
 * one channel: evaluate sends a function with a number, and the reply with the same number settles
 * the waiting promise. The first such call doubles as the sign that the child is up, so the
 * browser connects after it. A child that exits rejects whatever still waits.
 */
import { fork, type ChildProcess } from 'node:child_process'
import { join } from 'node:path'
import { chromium, type Browser, type Page } from 'playwright'
import type { Evaluate, RunningShell, ShellStart } from './application'

const MILLISECONDS_TO_CLOSE = 8000

export async function launchOnStandIn({ dist, host, args, environment, attach }: ShellStart): Promise<RunningShell> {
  // Port 0 lets the system choose a free one, unless the caller named a port.
  const switches =
    attach && !args.some((text) => text.startsWith('--remote-debugging-port')) ? ['--remote-debugging-port=0'] : []
  const child = fork(host, [...args, ...switches], {
    execArgv: ['--require', join(dist, 'desktop/hook.cjs')],
    env: { DESKTOP_VIEWER: 'off', ...environment },
    stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
  })
  let output = ''
  for (const stream of [child.stdout, child.stderr]) stream?.on('data', (text) => (output += text))
  // Registered at once, so an exit before close() is called still resolves it.
  const ended = new Promise<void>((resolve) => child.once('exit', () => resolve()))
  const evaluate = evaluateIn(child, () => output)

  await evaluate(() => undefined)
  let browser: Browser | undefined
  if (attach) browser = await chromium.connectOverCDP(await evaluate(({ standIn }) => standIn.debuggingAddress()))
  return {
    evaluate,
    windows: () => (browser?.contexts() ?? []).flatMap((context) => context.pages()).filter(isOfApplication),
    process: () => child,
    output: () => output,
    close: async () => {
      // the answer may be lost in the end that it brings
      if (child.connected) evaluate(endUnasked).catch(() => {})
      // A child that doesn't follow the request is killed after the limit, so close() isn't left
      // waiting.
      const timer = setTimeout(() => child.kill('SIGKILL'), MILLISECONDS_TO_CLOSE)
      await ended
      clearTimeout(timer)
      await browser?.close()
    },
  }
}

/** As a shutdown does: pages with unsaved input hold no test up. */
export const endUnasked = (): void => void process.emit('SIGTERM', 'SIGTERM')

/** Not yet loaded views, and the pages through which the proxy is set and the clipboard used. */
const isOfApplication = (page: Page): boolean =>
  !/^(about:blank#|chrome-extension:)|\/clipboard\.html$/.test(page.url())

interface Reply {
  id: number
  value?: unknown
  error?: string
}

function evaluateIn(child: ChildProcess, output: () => string): Evaluate {
  const waiting = new Map<number, { resolve: (value: never) => void; reject: (error: Error) => void }>()
  let lastId = 0
  child.on('message', ({ id, value, error }: Reply) => {
    const caller = waiting.get(id)
    waiting.delete(id)
    if (error === undefined) caller?.resolve(value as never)
    else caller?.reject(new Error(error))
  })
  child.once('exit', (code) => {
    for (const { reject } of waiting.values()) reject(new Error(`The application ended with ${code}.\n${output()}`))
    waiting.clear()
  })
  return (run, value) =>
    new Promise((resolve, reject) => {
      const id = ++lastId
      waiting.set(id, { resolve, reject })
      // The function travels as text, so it can't use variables from around it; what it needs goes
      // in value.
      child.send({ type: 'evaluate', id, source: String(run), value })
    })
}
