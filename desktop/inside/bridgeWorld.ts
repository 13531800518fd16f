/** Runs in the bridge world: offers the shell's module to the bridge script and runs that. Frames get neither. */
import { Host } from './host'
import { IpcRenderer } from './ipcRenderer'
import type { Line } from './line'
import { callerName, type PageParameters } from './parameters'
import { pack, unpack } from './values'
import { leaveFullScreenByKey, watchDocument } from './watchDocument'
import { watchKeys } from './watchKeys'
import { watchPresses } from './watchPresses'
import { watchPointer } from './watchPointer'
import { createWebFrame } from './webFrame'

type BridgeScript = (require: (name: string) => unknown, module: object, exports: object, process: object) => void

declare const parameters: PageParameters
/**
 * The name must be declared wherever this runs, even if as undefined: reading an undeclared one
 * would throw in `start`.
 */
declare const bridgeScript: BridgeScript | undefined

function start(): void {
  const host = new Host(parameters)
  const world = globalThis as unknown as Record<string, Line>
  // The line waits under the secret's name. It is taken and the name deleted before the bridge
  // script runs, so that the script finds no trace of it.
  const line = world[parameters.secret]!
  delete world[parameters.secret]

  line.tell(
    'permissions',
    line.encode(async (permission: string, mediaTypes?: string[]) => {
      // Whatever isn't exactly true counts as a refusal, an error from the host included.
      const answer = await host.ask((id) => ({ type: 'permission', id, permission, mediaTypes }))
      return answer.type === 'answer' && answer.value === true
    }),
  )
  watchPresses(host)
  watchKeys(host)
  leaveFullScreenByKey()
  // Frames stop here: they have permissions, presses and keys, but no caller, no greeting and no
  // bridge script.
  if (window !== window.top) return

  // Defined this way, the property can be neither overwritten nor listed. Values and results cross
  // as packed text.
  Object.defineProperty(globalThis, callerName(parameters.secret), {
    value: async (run: (value: unknown) => unknown, value: string) => pack(await run(unpack(value))),
  })
  // Told before the bridge script runs, so that it precedes whatever the script sends.
  host.tell({ type: 'hello' })
  watchDocument(host)
  watchPointer(host)
  if (bridgeScript) run(bridgeScript, host, line)
}

function run(script: BridgeScript, host: Host, line: Line): void {
  const electron = {
    contextBridge: {
      exposeInMainWorld: (name: string, value: unknown) => line.tell('expose', { name, value: line.encode(value) }),
    },
    ipcRenderer: new IpcRenderer(host),
    webFrame: createWebFrame(host),
  }
  const require = (name: string): unknown => {
    // Takes `electron`, `node:electron` and `electron/renderer`, for example, but `electron/main`
    // throws below.
    if (/^(node:)?electron(\/(renderer|common))?$/.test(name)) return electron
    throw new Error(`module not found: ${name}`)
  }
  const module = { exports: {} }
  try {
    script(require, module, module.exports, bridgeProcess())
  } catch (error) {
    console.error('Unable to load preload script:', error)
    // A script that fails doesn't stop the page: the watchers set up before it stay at work, and
    // the host learns of the error.
    host.tell({ type: 'preload-error', error })
  }
}

const bridgeProcess = (): object => ({
  type: 'renderer',
  platform: parameters.platform,
  arch: parameters.architecture,
  versions: parameters.versions,
  argv: parameters.arguments,
  env: {},
  sandboxed: true,
  contextIsolated: true,
  // Runs after the current synchronous code and before any timer.
  nextTick: (callback: (...values: unknown[]) => void, ...values: unknown[]) =>
    queueMicrotask(() => callback(...values)),
  on: () => {},
  once: () => {},
})

// Has to stay below `bridgeProcess`: that is a constant, which can't be read before its own line
// has run.
start()
