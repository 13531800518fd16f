/*
 * Drives the real permission handlers with a mocked `electron`: installing them hands their
 * functions to `shell`, and the tests call these as Electron would. A wish runs from `ask` through
 * the request handler to `decide`, which may open a dialog; the mock notes the question and
 * answers with `shell.response`. The handlers are installed once and the kept answers live in a
 * module-wide map, so they outlast a single test. A test that relies on being asked needs a host
 * or a wish that has no answer yet.
 */
import { EventEmitter } from 'node:events'
import { app, type MessageBoxOptions, type WebContents } from 'electron'
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { configuration } from '../configuration'
import { rendererUrlArguments } from '../pages'
import { logger } from '../log/logger'
import { installPermissionHandlers, mayCapture } from './permissions'
import { followPresses } from './presses'

type Ask = (page: WebContents | null, permission: string, done: (granted: boolean) => void, details: object) => void
type Check = (page: WebContents | null, permission: string, origin: string, details: object) => boolean

/**
 * Made by `vi.hoisted` because the `vi.mock` factories run before the module's own constants
 * exist, and they need this object. `response` is the index of the pressed button: 0 refuses, 1
 * allows.
 */
const shell = vi.hoisted(() => ({
  ask: undefined as Ask | undefined,
  check: undefined as Check | undefined,
  questions: [] as MessageBoxOptions[],
  response: 0,
}))
vi.mock('../log/logger')
vi.mock('electron', async () => ({
  app: Object.assign(new (await import('node:events')).EventEmitter(), { isPackaged: false }),
  session: {
    defaultSession: {
      setPermissionRequestHandler: (handler: Ask) => (shell.ask = handler),
      setPermissionCheckHandler: (handler: Check) => (shell.check = handler),
      setDevicePermissionHandler: () => {},
    },
  },
  BrowserWindow: { fromWebContents: () => null, getFocusedWindow: () => null, getAllWindows: () => [] },
  dialog: {
    showMessageBox: (question: MessageBoxOptions) => {
      shell.questions.push(question)
      return Promise.resolve({ response: shell.response })
    },
  },
}))

const camera = { mediaTypes: ['video'] }
const microphone = { mediaTypes: ['audio'] }
/**
 * Cuts the argument's name up to its first equals sign; the lazy match keeps later ones in the
 * address.
 */
const desk = `${rendererUrlArguments()[0]!.replace(/^.*?=/, '')}#/desk`
const { codeRunner } = configuration.pages
const trusted = `https://${configuration.trustedDomains[0]}/documents`
/** A page in which the user has just pressed something, unless told otherwise. */
function openPage(url: string, isPressed = true): WebContents {
  const page = Object.assign(new EventEmitter(), { mainFrame: { url }, isDestroyed: () => false }) as WebContents
  // `followPresses` attaches its listeners to the page on this event, so it must come before the
  // press.
  app.emit('web-contents-created', {}, page)
  if (isPressed) page.emit('before-mouse-event', {}, { type: 'mouseDown' })
  return page
}
/**
 * The details are spread last, so a test can turn the asker into an inner frame. It must then pass
 * the page around it, since by default the page shows the asking address itself.
 */
const ask = (requestingUrl: string, permission: string, details: object = {}, page = openPage(requestingUrl)) =>
  new Promise<boolean>((resolve) =>
    shell.ask?.(page, permission, resolve, { requestingUrl, isMainFrame: true, ...details }),
  )

// Presses must be followed before a page is opened, or its press would go unnoticed.
beforeAll(() => {
  followPresses()
  installPermissionHandlers()
})
beforeEach(() => {
  shell.questions = []
  shell.response = 0
})

test.each<[string, string, string, object, boolean]>([
  ['the desk may use the microphone', desk, 'media', {}, true],
  ['a trusted host may use the camera', trusted, 'media', {}, true],
  ['the desk may not start a program', desk, 'openExternal', { externalURL: 'smb://a.test' }, false],
  ['nor may a trusted host', trusted, 'openExternal', { externalURL: 'smb://a.test' }, false],
  ['another local file is asked about', 'file:///tmp/page.html', 'media', camera, false],
  ['a page that runs anybody’s code has no trust', codeRunner, 'media', camera, false],
  ['a site may use what is harmless', 'https://a.test/', 'fullscreen', {}, true],
  ['a site may start a mail', 'https://a.test/', 'openExternal', { externalURL: 'MAILTO:a@b.test' }, true],
  ['a site may read what the user picks', 'https://a.test/', 'fileSystem', { fileAccessType: 'readable' }, true],
  ['a site may not write there', 'https://a.test/', 'fileSystem', { fileAccessType: 'writable' }, false],
  ['a site may not send notes', 'https://a.test/', 'notifications', {}, false],
  ['a site may not start a program', 'https://a.test/', 'openExternal', { externalURL: 'ms-word:x' }, false],
  ['a site may not know the place', 'https://a.test/', 'geolocation', {}, false],
  ['a site may not read the clipboard', 'https://a.test/', 'clipboard-read', {}, false],
  ['a site may not have what nobody has thought of', 'https://a.test/', 'unknown', {}, false],
])('%s', async (_what, address, permission, details, granted) => {
  expect(await ask(address, permission, details)).toBe(granted)
  // The refusals in this table come from the user's no, so one question must have been shown; what
  // is granted must not have bothered the user.
  expect(shell.questions).toHaveLength(granted ? 0 : 1)
})

const both = { mediaTypes: ['audio', 'video'] }
const file = { fileAccessType: 'writable', filePath: '/a.txt' }

// Each row gives earlier wishes with their answers, then a new wish and what it should meet. In
// the row with a no after a yes, the camera is stored as true; the no to both devices then stores
// false for the microphone alone, because `keepAnswer` leaves an existing yes. The camera is
// therefore still granted.
test.each<[string, [string, object, boolean][], string, object, boolean | 'asked']>([
  ['the same again', [['media', microphone, true]], 'media', microphone, true],
  ['a device more', [['media', microphone, true]], 'media', both, 'asked'],
  ['another device', [['media', microphone, true]], 'media', camera, 'asked'],
  ['one of two', [['media', both, true]], 'media', camera, true],
  ['two that came one by one', [['media', camera, true], ['media', microphone, true]], 'media', both, true], // prettier-ignore
  ['what came before a no', [['media', camera, true], ['media', both, false]], 'media', camera, true], // prettier-ignore
  ['what was refused', [['media', camera, false]], 'media', both, false],
  ['the screen after all devices', [['media', both, true]], 'media', {}, false],
  ['the screen under its other name', [['media', both, true]], 'display-capture', both, false],
  ['the same file', [['fileSystem', file, true]], 'fileSystem', file, true],
  ['another file', [['fileSystem', file, true]], 'fileSystem', { ...file, filePath: '/b.txt' }, 'asked'],
])('an answer holds for what was asked: %s', async (what, earlier, permission, details, expected) => {
  // Answers are kept by origin, so each row gets a host of its own: "a device more" becomes
  // a-device-more.test.
  const site = `https://${encodeURIComponent(what).replaceAll('%20', '-')}.test/`
  for (const [asked, of, answer] of earlier) {
    shell.response = Number(answer)
    await ask(site, asked, of)
  }
  const checked = 'mediaTypes' in details ? { mediaType: (details.mediaTypes as string[])[0] } : details
  const isFile = permission === 'fileSystem'
  // For files the shell names no main frame, and the handler has to make up for that.
  const check = shell.check!(null, permission, site, { ...checked, isMainFrame: !isFile })
  // A check can't ask, so a wish that would bring a question gives false here. For both devices it
  // covers just the first, the microphone, and may differ from the answer to the whole wish.
  if (details !== both) expect(check).toBe(expected === true)
  shell.questions = []
  const answer = await ask(site, permission, details)
  expect(shell.questions.length > 0 ? 'asked' : answer).toBe(expected)
})

// No answer is kept for a page that runs anybody's code or for a frame in an own page, so two
// wishes of each kind bring four questions.
test('a no to a page whose name others share is none to them', async () => {
  for (const page of ['one', 'two']) await ask(`${codeRunner}?${page}`, 'media', camera)
  for (const page of ['one', 'two'])
    await ask(`https://i.test/${page}`, 'media', { ...camera, isMainFrame: false }, openPage(desk))
  expect(shell.questions).toHaveLength(4)
})

test.each([
  ['a trusted host in a site', 'https://e.test/', trusted],
  ['a trusted host in the desk', desk, trusted],
  ['a site in a trusted host', trusted, 'https://e.test/'],
])('a frame has no trust: %s', async (_what, around, requestingUrl) => {
  const details = { requestingUrl, isMainFrame: false, ...camera }
  expect(shell.check?.(openPage(around), 'media', new URL(requestingUrl).origin, details)).toBe(false)
  expect(await ask(requestingUrl, 'media', details, openPage(around))).toBe(false)
  expect(shell.questions).toHaveLength(1)
})

test('a yes to a frame holds in that site alone, and for none of the two as a page', async () => {
  const askInFrame = (site: string) =>
    ask('https://f.test/', 'media', { isMainFrame: false, ...camera }, openPage(site))
  shell.response = 1
  await askInFrame('https://g.test/')
  // Set to no before the second wish, so its yes can only be the kept one. That is stored under a
  // name made of both origins, which matches neither the frame in another site nor one of the two
  // as a page.
  shell.response = 0
  expect(await askInFrame('https://g.test/')).toBe(true)
  expect(await askInFrame('https://h.test/')).toBe(false)
  expect([await ask('https://f.test/', 'media', camera), await ask('https://g.test/', 'media', camera)]).toEqual([
    false,
    false,
  ])
})

test('each press starts one mail', async () => {
  const page = openPage('https://d.test/')
  const write = () => ask('https://d.test/', 'openExternal', { externalURL: 'mailto:a@b.test' }, page)
  // Both calls reach `takePress` before either is awaited: the first uses the press up, the second
  // finds none.
  expect(await Promise.all([write(), write()])).toEqual([true, false])
})

test('each press in a page is good for one question', async () => {
  const page = openPage('https://d.test/')
  const address = (number: number) => ({ externalURL: `program${number}:start` })
  // Different schemes keep a stored answer from deciding. The first wish opens the question; the
  // others come while it is open and are refused.
  await Promise.all([1, 2, 3].map((number) => ask('https://d.test/', 'openExternal', address(number), page)))
  expect(await ask('https://d.test/', 'openExternal', address(4), openPage('https://d.test/', false))).toBe(false)
  expect(shell.questions).toHaveLength(1)
})

test('a site that wishes without end is refused unasked and unlogged, but for the full screen', async () => {
  // they are counted by the second, and the next one may begin meanwhile
  vi.spyOn(performance, 'now').mockReturnValue(performance.now())
  onTestFinished(() => void vi.restoreAllMocks())
  const page = openPage('https://loops.test/')
  // The limit is 100 in a second, so 200 wishes on the stopped clock exceed it.
  for (let count = 0; count < 200; count++) await ask('https://loops.test/', 'notifications', {}, page)
  vi.mocked(logger.info).mockClear()
  vi.mocked(logger.warn).mockClear()
  // With a fresh press and a user who would agree, only the flood can explain the refusal.
  page.emit('before-mouse-event', {}, { type: 'mouseDown' })
  shell.questions = []
  shell.response = 1
  expect(await ask('https://loops.test/', 'geolocation', {}, page)).toBe(false)
  expect(shell.check?.(page, 'geolocation', 'https://loops.test', { isMainFrame: true })).toBe(false)
  expect(shell.questions).toEqual([])
  expect([vi.mocked(logger.info).mock.calls, vi.mocked(logger.warn).mock.calls]).toEqual([[], []])
  expect(await ask('https://loops.test/', 'fullscreen', {}, page)).toBe(true)
})

test('it is known which site has camera or microphone, until another page takes its place', async () => {
  const page = openPage('https://calls.test/')
  await ask('https://calls.test/', 'media', camera, page)
  expect(mayCapture(page)).toBe(false)
  shell.response = 1
  // Another page and site, because the first page's press is spent and the no to its site is kept.
  const other = openPage('https://meets.test/')
  await ask('https://meets.test/', 'media', camera, other)
  expect(mayCapture(other)).toBe(true)
  other.emit('did-navigate')
  expect(mayCapture(other)).toBe(false)
})
