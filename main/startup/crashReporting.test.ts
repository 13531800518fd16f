/*
 * Catches the two process handlers that the crash reporter installs, calls them by hand, and
 * checks the forms that reach a mocked `net.fetch`.
 */
import { expect, test, vi } from 'vitest'
import { initCrashReporting } from './crashReporting'

const sent = vi.hoisted((): [string, Record<string, unknown>][] => [])
vi.mock('electron', () => ({
  app: { isPackaged: false, getPath: () => '/nowhere', getVersion: () => '1.1.1', whenReady: async () => {} },
  crashReporter: { start: () => {} },
  net: {
    fetch: async (address: string, { body }: { body: FormData }) => {
      sent.push([address, Object.fromEntries(body)])
      return new Response()
    },
  },
}))
vi.mock('../configuration', () => ({
  configuration: { crashReports: { address: 'https://crashes.test/', publicKey: 'key' } },
}))

test('errors that nobody caught are reported, each once, and without what signs somebody in', async () => {
  // The spy swallows the registration, so the test process keeps no handlers, and its recorded
  // calls become a map from event name to handler.
  const on = vi.spyOn(process, 'on').mockReturnValue(process)
  initCrashReporting()
  const heard = Object.fromEntries(on.mock.calls) as Record<string, (failure: unknown) => void>
  on.mockRestore()

  const error = new Error('No answer from https://service.test/a?ssoSessionId=secret')
  heard.uncaughtException?.(error)
  heard.uncaughtException?.(error)
  heard.unhandledRejection?.('refused')
  // The handlers return nothing to wait for, hence the poll. Three calls give two forms, since the
  // repeated error has the same stack.
  await expect.poll(() => sent.length).toBe(2)
  expect(sent).toMatchObject([
    ['https://crashes.test/', { publicKey: 'key', error: expect.stringContaining('https://service.test/a\n') }],
    ['https://crashes.test/', { account_id: 'null', client_version: '1.1.1', error: "'refused'" }],
  ])
})
