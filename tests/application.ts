/**
 * Starts the application for a journey: on the real desktop shell where its program is installed, else on the stand-in.
 * Both answer alike, so that a test need not know which one runs.
 */
import type { ChildProcess } from 'node:child_process'
import { mkdtempSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { isDeepStrictEqual } from 'node:util'
import type * as Electron from 'electron'
import type { Page } from 'playwright'
import type { StandIn } from '../desktop/standIn'
import '../shared/bridgeObjects'
import { DEFAULT_WIDTH } from '../main/sidePanel/layout'
import { DEFAULT_DESKTOP_PREFERENCES } from '../shared/channels/preferences'
import type { TypedText } from '../shared/channels/typedTexts'
import { type AccountWish, controlOf } from '../service/control/client'
import { dist, type LocalService, startLocalService } from './localService'
import { launchOnRealShell, realShell } from './realShell'
import { ACCOUNT, signIn } from './signIn'
import { launchOnStandIn } from './standInShell'

export { dist }

/** Runs a function inside the host. It travels as text: what it needs comes in as its second argument. */
export type Evaluate = <Result, Value = undefined>(
  run: (electron: typeof Electron & { standIn: StandIn }, value: Value) => Result | Promise<Result>,
  value?: Value,
) => Promise<Result>

export interface RunningShell {
  evaluate: Evaluate
  /** The pages of all windows and views; always none when `attach` was false. */
  windows: () => Page[]
  process: () => ChildProcess
  /** All that the host has printed. */
  output: () => string
  close: () => Promise<void>
}

export interface Application extends RunningShell {
  firstWindow: () => Promise<Page>
  /** Waits for the page whose address holds this text or matches this expression. */
  page: (address: string | RegExp) => Promise<Page>
  /** Opens a second desk: in a new tab, or in the way that is given. */
  openDesk: (open?: () => Promise<unknown>) => Promise<Page>
  /** Throws when there are more desks than one and those of `openDesk`. Each journey ends with that. */
  judgeDesks: () => void
  /** A window as a person sees it, with all pages in it, as a PNG file; without a number the first window. */
  picture: (windowId?: number) => Promise<Buffer>
  dataFolder: string
  /** Address of the local service. */
  service: string
  control: ReturnType<typeof controlOf>
  /** Ends it and starts it again with its data. The service goes on unless it is to be restarted, too. */
  restart: (what?: { withService: boolean }) => Promise<Application>
}

export interface LaunchOptions {
  /** Further switches of the application. */
  args?: string[]
  environment?: Record<string, string>
  /** Start again with what an earlier start left; without it the folder is new. */
  dataFolder?: string
  /** Address of a running local service; without it a new one is started, and ended with the application. */
  service?: string
  /** The built application, when it doesn't lie in `dist`. */
  folder?: string
  /** False keeps Playwright away: it makes every page count as visible and focused. */
  attach?: boolean
}

const PATIENCE = 20_000
const DESK = /^file:.*#\/?desk/
const INTERVAL = 25

export async function launchApplication(options: LaunchOptions = {}): Promise<Application> {
  if (options.service !== undefined) return launch(options, options.service)
  const dataFolder = options.dataFolder ?? newDataFolder()
  const own = await startServiceOf(dataFolder)
  return launch({ ...options, dataFolder }, own.origin, own)
}

const newDataFolder = (): string => mkdtempSync(join(tmpdir(), 'application-'))
/** As `npm start` does. */
const startServiceOf = (dataFolder: string) => startLocalService(join(dataFolder, 'local-service'))

type Settings = Record<string, unknown>

interface Lent {
  application: Application
  /** What its store held after the first sign-in. */
  settings: Settings
  /** Size of the main window. */
  size: number[]
}

/** Waits for the next file: a worker runs many, with the same modules. */
let idle: Lent | undefined

/**
 * A signed-in application whose desk, service and settings are as new. A worker keeps one for all files that borrow it:
 * starting another takes longer than most tests. Dialogs that a test answers by functions of its own are as before
 * again, too; whoever changes more of the host (its displays, folders, other functions) launches one of its own.
 *
 * @param wish what the account has.
 */
export async function borrowApplication(wish: Partial<AccountWish> = {}): Promise<Application> {
  return lend((await renewIdle(wish)) ?? (await beginNew(wish)))
}

const lend = ({ application, ...asNew }: Lent): Application => ({
  ...application,
  close: async () => {
    idle = { application, ...asNew }
    application.judgeDesks()
  },
  restart: async (what) => {
    const restarted = await application.restart(what)
    await rememberDialogs(restarted)
    return lend({ application: restarted, ...asNew })
  },
})

const rememberDialogs = (application: Application): Promise<void> =>
  application.evaluate(({ dialog }) => void Object.assign(globalThis, { dialogsAsNew: { ...dialog } }))

async function beginNew(wish: Partial<AccountWish>): Promise<Lent> {
  const application = await launchApplication()
  await application.control.setAccount({ account: ACCOUNT, ...wish })
  await signIn(application)
  await rememberDialogs(application)
  const size = await application.evaluate(({ BaseWindow }) => BaseWindow.getAllWindows()[0]!.getSize())
  return { application, settings: readSettings(application), size }
}

async function renewIdle(wish: Partial<AccountWish>): Promise<Lent | undefined> {
  const known = idle
  idle = undefined
  if (!known) return undefined
  try {
    await renew(known, wish)
    return known
  } catch (error) {
    console.warn('What the test before has left can’t be used again, so another application starts.', error)
    await known.application.close().catch(() => {}) // it may have left desks, too
    return undefined
  }
}

const readSettings = ({ dataFolder }: Application): Settings =>
  JSON.parse(readFileSync(join(dataFolder, 'rirodo_dez.json'), 'utf8')) as Settings

async function renew({ application, settings, size }: Lent, wish: Partial<AccountWish>): Promise<void> {
  await application.control.reset()
  await application.evaluate(({ BaseWindow, dialog, standIn }, [width = 0, height = 0]) => {
    BaseWindow.getAllWindows()[0]!.setSize(width, height)
    Object.assign(dialog, (globalThis as { dialogsAsNew?: object }).dialogsAsNew)
    if (standIn) standIn.recordedCalls.length = 0
  }, size)
  await application.control.setAccount({ account: ACCOUNT, ...wish })
  const session = await application.control.signIn(ACCOUNT)
  const current = readSettings(application)
  const changed = [...new Set([...Object.keys(current), ...Object.keys(settings)])]
    // the consent to statistics, which nobody collects here, can be changed in the settings only
    .filter((key) => key !== 'statistics-consent-v1' && !isDeepStrictEqual(current[key], settings[key]))
    .map((key) => [key, settings[key]] as const)
  const titleBar = await application.page(/index\.html(#\/)?$/)
  const tabs = await titleBar.evaluate(() => window.browserAPI!.getTabs())
  const old = application.windows().filter((page) => tabs.some(({ url }) => url === page.url()))
  await titleBar.evaluate(
    async ({ changed, preferences, session, tabs, panelWidth }) => {
      const host = window.pageChannel!
      // the host reads these from its store at its start only
      await window.desktopAppearance!.set('light')
      const known = (await host.invoke('preferences:get')) as Record<string, unknown>
      for (const [key, value] of Object.entries(preferences))
        if (known[key] !== value) await host.invoke('preferences:set', key, value)
      for (const [key, value] of changed) await host.invoke('store:set', key, value)
      localStorage.clear()
      await host.invoke('side-panel:width', panelWidth)
      await host.invoke('side-panel:hide')
      host.send('session:signed-in', session)
      // sent together, so that the title bar gets what was typed in the old desks before the new desk can ask for it
      const changes = [window.browserAPI!.createTab(), ...tabs.map(({ id }) => window.browserAPI!.closeTab(id))]
      const [typed] = await Promise.all([host.invoke('typed:take') as Promise<TypedText[]>, ...changes])
      for (const { room } of typed) host.send('typed:keep', { room, texts: [] })
    },
    { changed, preferences: DEFAULT_DESKTOP_PREFERENCES, session, tabs, panelWidth: DEFAULT_WIDTH },
  )
  await Promise.all(old.filter((page) => !page.isClosed()).map((page) => page.waitForEvent('close')))
  const desk = await application.page(/#\/?desk/)
  await desk.getByRole('region', { name: '任务历史' }).waitFor()
}

async function launch(options: LaunchOptions, service: string, own?: LocalService): Promise<Application> {
  const dataFolder = options.dataFolder ?? newDataFolder()
  const folder = options.folder ?? dist
  const start = {
    dist: folder,
    host: join(folder, 'main/index.cjs'),
    args: [`--user-data-dir=${dataFolder}`, ...(options.args ?? [])],
    environment: { ...definedEnvironment(), ONDREL_PLATFORM: 'win32', ONDREL_SERVICE: service, ...options.environment },
    attach: options.attach ?? true,
  }
  const shell = realShell ? await launchOnRealShell(realShell, start) : await launchOnStandIn(start)

  const findPage = (fits: (page: Page) => boolean, wanted: string): Promise<Page> =>
    waitFor(
      () => shell.windows().find(fits),
      () =>
        `No page with ${wanted}. There are: ${shell
          .windows()
          .map((page) => page.url())
          .join()}\n${shell.output()}`,
    )
  const desks = (): Page[] => shell.windows().filter((page) => !page.isClosed() && DESK.test(page.url()))
  const opened = new Set<Page>()
  const judgeDesks = (): void => {
    const others = desks().filter((page) => !opened.has(page))
    if (others.length > 1)
      throw new Error(`There are ${others.length} desks: ${others.map((page) => page.url()).join()}`)
  }
  return {
    ...shell,
    dataFolder,
    service,
    control: controlOf(service),
    firstWindow: () => findPage(() => true, 'any address'),
    page: async (address) => {
      const found = await findPage(
        (page) => (typeof address === 'string' ? page.url().includes(address) : address.test(page.url())),
        `${address}`,
      )
      // its address is known before its document is there; hidden pages draw no frames
      await found.waitForFunction(() => location.href !== 'about:blank', null, { polling: INTERVAL })
      // while its bridge script still asks the host, a page can't hand anything over
      await found.waitForLoadState('domcontentloaded')
      // a page may bear its address before it has its document
      if (found.url().startsWith('file:'))
        await found.waitForFunction(
          () => location.protocol === 'file:' && document.readyState !== 'loading' && 'pageChannel' in window,
          undefined,
          {
            polling: 20,
          },
        )
      return found
    },
    openDesk: async (open) => {
      const known = desks()
      await (open?.() ?? known[0]!.evaluate(() => window.tabAPI!.createTab()))
      const desk = await waitFor(
        () => desks().find((page) => !known.includes(page)),
        () => 'No further desk has opened',
      )
      opened.add(desk)
      return desk
    },
    judgeDesks,
    picture: async (windowId) => Buffer.from(await shell.evaluate(takePicture, windowId), 'base64'),
    close: async () => {
      try {
        judgeDesks()
      } finally {
        await shell.close()
        await own?.stop()
      }
    },
    restart: async ({ withService } = { withService: false }) => {
      await shell.close()
      if (!own || !withService) return launch({ ...options, dataFolder }, service, own)
      await own.stop()
      const next = await startServiceOf(dataFolder)
      return launch({ ...options, dataFolder }, next.origin, next)
    },
  }
}

export interface ShellStart {
  dist: string
  host: string
  args: string[]
  environment: Record<string, string>
  attach: boolean
}

/** Answers the first defined result. */
export async function waitFor<Result>(look: () => Result | undefined, describe: () => string): Promise<Result> {
  for (const end = Date.now() + PATIENCE; Date.now() < end;) {
    const result = look()
    if (result !== undefined) return result
    await new Promise((resolve) => setTimeout(resolve, INTERVAL))
  }
  throw new Error(describe())
}

async function takePicture(
  { BaseWindow, standIn }: typeof Electron & { standIn?: StandIn },
  windowId?: number,
): Promise<string> {
  const window = windowId === undefined ? BaseWindow.getAllWindows()[0] : BaseWindow.fromId(windowId)
  if (!window) throw new Error('There is no such window')
  if (!standIn) throw new Error('Pictures of whole windows are taken on the stand-in only')
  return (await standIn.takePicture(window as never)).toString('base64')
}

const definedEnvironment = (): Record<string, string> =>
  Object.fromEntries(Object.entries(process.env).filter((entry): entry is [string, string] => entry[1] !== undefined))
