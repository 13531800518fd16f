import { expect, test, vi } from 'vitest'
import { anyPage, listen } from './messages'
import { rendererUrlArguments } from './pages'

type Heard = (message: object, ...values: unknown[]) => void
const shell = vi.hoisted(() => ({ heard: undefined as Heard | undefined }))
vi.mock('./log/logger')
vi.mock('electron', () => ({
  app: { isPackaged: false },
  ipcMain: { on: (_name: string, heard: Heard) => (shell.heard = heard) },
}))

const ownPage = `${rendererUrlArguments()[0]!.replace(/^.*?=/, '')}#/desk`

test.each([
  ['a site', 'https://site.test/', [100, 0]],
  ['a page of ours', ownPage, [300, 1]],
])('%s sends so many short and long messages at once', (_who, url, expected) => {
  vi.useFakeTimers({ toFake: ['performance'] })
  const heard = vi.fn()
  listen('telemetry:relay', anyPage, heard)
  const send = (page: object, text: string): void => shell.heard!(page, { eid: text, params: {}, mid: 'APP' })
  const openPage = () => {
    const mainFrame = { url }
    return { sender: { mainFrame, isDestroyed: () => false }, senderFrame: mainFrame }
  }
  const page = openPage()
  for (let count = 0; count < 300; count++) send(page, 'short')
  const short = heard.mock.calls.length
  send(openPage(), 'long'.repeat(10_000))
  expect([short, heard.mock.calls.length - short]).toEqual(expected)
  vi.useRealTimers()
})
