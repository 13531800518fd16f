/*
 * Launches the application on the installed Electron program through Playwright and wraps the
 * result as a RunningShell.
 */
import { existsSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import { _electron } from 'playwright'
import type { RunningShell, ShellStart } from './application'
import { endUnasked } from './standInShell'

const require = createRequire(import.meta.url)

/** The program of the real desktop shell, where it is installed and wanted. */
export const realShell = ((): string | undefined => {
  if (process.env.DESKTOP_SHELL === 'stand-in') return undefined
  const folder = dirname(require.resolve('electron/package.json'))
  // From Node, the electron package exports the path of its program. It reads that from path.txt,
  // so the file is checked first and a package without its program gives undefined.
  return existsSync(join(folder, 'path.txt')) ? (require('electron') as string) : undefined
})()

export async function launchOnRealShell(
  program: string,
  { host, args, environment }: ShellStart,
): Promise<RunningShell> {
  const application = await _electron.launch({
    executablePath: program,
    args: [host, ...args, '--use-fake-device-for-media-stream'],
    env: environment,
  })
  let output = ''
  // Both streams go into one string in order of arrival, and output returns what has come so far.
  for (const stream of [application.process().stdout, application.process().stderr])
    stream?.on('data', (text) => (output += text))
  return {
    evaluate: application.evaluate.bind(application) as RunningShell['evaluate'],
    windows: () => application.windows(),
    process: () => application.process(),
    output: () => output,
    close: async () => {
      await application.evaluate(endUnasked)
      await application.close()
    },
  }
}
