import { EventEmitter } from 'node:events'
import { app, type MessageBoxOptions, type WebContents } from 'electron'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { configuration } from '../configuration'
import { rendererUrlArguments } from '../pages'
import { installPermissionHandlers } from './permissions'
import { followPresses } from './presses'

type Ask = (page: WebContents | null, permission: string, done: (granted: boolean) => void, details: object) => void
type Check = (page: WebContents | null, permission: string, origin: string, details: object) => boolean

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

const desk = `${rendererUrlArguments()[0]!.replace(/^.*?=/, '')}#/desk`
const trusted = `https://${configuration.trustedDomains[0]}/code-runner`
/** A page in which the user has just pressed something, unless told otherwise. */
function openPage(url: string, isPressed = true): WebContents {
  const page = Object.assign(new EventEmitter(), { mainFrame: { url }, isDestroyed: () => false }) as WebContents
  app.emit('web-contents-created', {}, page)
  if (isPressed) page.emit('before-mouse-event', {}, { type: 'mouseDown' })
  return page
}
const ask = (requestingUrl: string, permission: string, details: object = {}, page = openPage(requestingUrl)) =>
  new Promise<boolean>((resolve) =>
    shell.ask?.(page, permission, resolve, { requestingUrl, isMainFrame: true, ...details }),
  )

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
  ['another local file is asked about', 'file:///tmp/page.html', 'media', {}, false],
  ['a site may use what is harmless', 'https://a.test/', 'notifications', {}, true],
  ['a site may start a mail', 'https://a.test/', 'openExternal', { externalURL: 'MAILTO:a@b.test' }, true],
  ['a site may not start a program', 'https://a.test/', 'openExternal', { externalURL: 'ms-word:x' }, false],
  ['a site may not know the place', 'https://a.test/', 'geolocation', {}, false],
  ['a site may not read the clipboard', 'https://a.test/', 'clipboard-read', {}, false],
  ['a site may not have what nobody has thought of', 'https://a.test/', 'unknown', {}, false],
])('%s', async (_what, address, permission, details, granted) => {
  expect(await ask(address, permission, details)).toBe(granted)
  expect(shell.questions).toHaveLength(granted ? 0 : 1)
})

test('the user is asked once for each site and permission', async () => {
  shell.response = 1
  expect(await ask('https://b.test/one', 'media', { mediaTypes: ['audio', 'video'] })).toBe(true)
  shell.response = 0
  expect(await ask('https://b.test/two', 'media')).toBe(true)
  expect(await ask('https://c.test/', 'media')).toBe(false)
  expect(shell.questions.map(({ message }) => message)).toEqual([
    '网页请求使用「麦克风 / 摄像头」',
    '网页请求使用「摄像头 / 麦克风」',
  ])
  expect(
    ['b', 'c'].map((site) => shell.check?.(null, 'media', `https://${site}.test/`, { isMainFrame: true })),
  ).toEqual([true, false])
})

test.each([
  ['a trusted host in a site', 'https://e.test/', trusted],
  ['a trusted host in the desk', desk, trusted],
  ['a site in a trusted host', trusted, 'https://e.test/'],
])('a frame has no trust: %s', async (_what, around, requestingUrl) => {
  const details = { requestingUrl, isMainFrame: false }
  expect(shell.check?.(openPage(around), 'media', new URL(requestingUrl).origin, details)).toBe(false)
  expect(await ask(requestingUrl, 'media', details, openPage(around))).toBe(false)
  expect(shell.questions).toHaveLength(1)
})

test('a yes to a frame holds in that site alone, and for none of the two as a page', async () => {
  const askInFrame = (site: string) => ask('https://f.test/', 'media', { isMainFrame: false }, openPage(site))
  shell.response = 1
  await askInFrame('https://g.test/')
  shell.response = 0
  expect(await askInFrame('https://g.test/')).toBe(true)
  expect(await askInFrame('https://h.test/')).toBe(false)
  expect([await ask('https://f.test/', 'media'), await ask('https://g.test/', 'media')]).toEqual([false, false])
})

test('each press in a page is good for one question', async () => {
  const page = openPage('https://d.test/')
  const address = (number: number) => ({ externalURL: `program${number}:start` })
  await Promise.all([1, 2, 3].map((number) => ask('https://d.test/', 'openExternal', address(number), page)))
  expect(await ask('https://d.test/', 'openExternal', address(4), openPage('https://d.test/', false))).toBe(false)
  expect(shell.questions).toHaveLength(1)
})
