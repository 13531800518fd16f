/*
 * Runs services one after another on temporary folders and checks what each leaves to the next,
 * through their answers and through the files on disk. start() notes each client in `running`, so
 * that afterEach can stop it even when a test fails. The order of stops and starts matters: a
 * folder belongs to one service at a time, and its last changes are written when that service
 * exits.
 */
import { once } from 'node:events'
import {
  lstatSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, expect, test } from 'vitest'
import { beginOf } from '../../scripts/isRunning.mjs'
import type { ChatListItem } from '../../shared/service/conversations'
import type { TaskHistorySnapshot } from '../../shared/service/taskAssistant'
import { startService, type TestClient } from '../testClient'

const TASKS = 'dirudaredi-general-chat/u/task-assistant'
const running: TestClient[] = []
afterEach(async () => {
  // splice(0) empties the list as it hands it over, so no later test stops these again. Clients
  // that a test has stopped itself are still in it and get a second stop().
  await Promise.all(running.splice(0).map((client) => client.stop()))
})

const newFolder = () => mkdtempSync(join(tmpdir(), 'kept-'))

async function start(folder: string): Promise<TestClient> {
  const client = await startService(folder)
  running.push(client)
  return client
}

async function create(client: TestClient, chatListName = '昨天的对话'): Promise<ChatListItem> {
  const { id } = await client.data<ChatListItem>('zidezeze-laptop/u/chat-list/v1/create-chat-list', {})
  return client.data('zidezeze-laptop/u/chat-list/v2/rename-chat-list', { chatListId: id, chatListName })
}

/** Conversations by their names: two services that remember nothing may give the same ids within a second. */
const list = async (client: TestClient) =>
  (await client.data<ChatListItem[]>('zidezeze/u/chat-list/v2/chat-list', {})).map(({ title }) => title)

/** A stored picture of a task, as the history names it. */
async function pictureOf(client: TestClient, chatId: number): Promise<string> {
  const { artifacts } = await client.data<TaskHistorySnapshot>(`${TASKS}/conversation/messages?chatId=${chatId}`)
  return artifacts?.find(({ thumbnailUrl }) => thumbnailUrl)?.thumbnailUrl ?? ''
}

// SIGTERM lets the exit handler write and release the lock. SIGKILL runs no handler: the lock
// stays behind, and the next service gets past it by having the port that the `port` file names.
test.each([
  ['SIGTERM', 'taken'],
  ['SIGKILL', 'free'],
] as const)(
  'after %s, with its port %s, the next service knows conversations and files at its own address, and counts on',
  async (signal, port) => {
    const folder = newFolder()
    const first = await start(folder)
    const { id } = await create(first)
    await (await first.send(`${TASKS}/sse/chat`, { chatId: id, text: '画一张海报', attachments: [] })).text()
    const before = await pictureOf(first, id)
    const picture = await (await fetch(before)).text()
    // what was just said may take a second until it is written
    const written = () => readFileSync(join(folder, 'memory'), 'latin1').replaceAll('\0', '')
    // After SIGKILL only what the timer has written counts, hence the wait. Texts with Chinese
    // characters are serialized with two bytes each, so the NULs have to go before an ASCII path
    // can be found.
    if (signal === 'SIGKILL') await expect.poll(written, { timeout: 5_000 }).toContain(new URL(before).pathname)
    await first.stop(signal)

    const other = createServer()
    // Holding the old port forces the second service onto another, which gives moveAddresses()
    // something to change.
    if (port === 'taken') await once(other.listen(Number(new URL(first.origin).port), '127.0.0.1'), 'listening')
    const second = await start(folder)
    other.close()
    expect(second.origin === first.origin).toBe(port === 'free')
    expect(await list(second)).toContain('昨天的对话')
    const after = await pictureOf(second, id)
    expect(after).toBe(before.replace(first.origin, second.origin))
    expect(await (await fetch(after)).text()).toBe(picture)
    expect((await create(second)).id).toBeGreaterThan(id)
    // The mask keeps the rights of group and others: 0o600 gives 0, while 0o644 would give 0o044.
    for (const name of ['memory', 'files']) expect(statSync(join(folder, name)).mode & 0o077).toBe(0)
  },
)

test('an answer that the end of the service cuts off stays as far as it came', async () => {
  const folder = newFolder()
  const first = await start(folder)
  await first.control.setSpeed(1)
  const { id } = await create(first)
  const response = await first.send(`${TASKS}/sse/chat`, { chatId: id, text: '画一张海报', attachments: [] })
  // Leaves the stream in the middle of the answer, so that the stop meets an unfinished one. The
  // next start calls stopUnfinished() after reading the folder.
  for await (const text of response.body!.pipeThrough(new TextDecoderStream())) if (text.includes('tool_call_id')) break
  await first.stop()
  const second = await start(folder)
  const { messages, chatting } = await second.data<TaskHistorySnapshot>(`${TASKS}/conversation/messages?chatId=${id}`)
  expect(chatting).toBe(false)
  expect(messages?.[0]).toMatchObject({ role: 'user', content: '画一张海报' })
  expect(messages?.at(-1)).toMatchObject({ role: 'assistant', content: '回答中断了，请重新提问', isError: true })
  // how long it took
  expect(messages!.at(-1)!.timestamp).toBeGreaterThan(messages![0]!.timestamp as number)
})

test('a second service leaves the folder of the first alone, and `control/reset` empties it', async () => {
  const folder = newFolder()
  const first = await start(folder)
  await create(first)
  const second = await start(folder)
  // openFolder() has given up after about two seconds and left `folder` unset, so this service
  // reads nothing and writes nothing there.
  expect(await list(second)).not.toContain('昨天的对话')
  await create(second, '别处的对话')
  await second.stop()
  await first.stop()

  const third = await start(folder)
  expect(await list(third)).toContain('昨天的对话')
  expect(await list(third)).not.toContain('别处的对话')
  await third.control.reset()
  await third.stop()
  // Stored files lie beside `memory`, so a reset has to delete them too; the start below shows
  // that the conversations are gone as well.
  expect(readdirSync(join(folder, 'files'))).toEqual([])
  expect(await list(await start(folder))).not.toContain('昨天的对话')
}, 60_000) // four services start here, and one waits for the folder

test('what is damaged is put aside, and the service begins anew', async () => {
  const folder = newFolder()
  writeFileSync(join(folder, 'memory'), 'damaged')
  // A new service has conversations of its own, so an empty list would mean that it had not begun
  // properly.
  expect(await list(await start(folder))).not.toEqual([])
  const [aside = ''] = readdirSync(folder).filter((name) => name.startsWith('memory-'))
  expect(readFileSync(join(folder, aside), 'utf8')).toBe('damaged')
})

test('what can’t be read stays where it is, and the next service finds it', async () => {
  const folder = newFolder()
  const first = await start(folder)
  await create(first)
  await first.stop()
  const file = join(folder, 'memory')
  renameSync(file, `${file}.held`)
  // Opening a link to itself fails with ELOOP, which readPatiently() doesn't retry. read() looks
  // with lstatSync(), which sees the link itself; existsSync() would report no file, and the
  // service would begin anew over it.
  symlinkSync(file, file) // a file that nobody can open, not even root
  const second = await start(folder)
  expect(await list(second)).not.toContain('昨天的对话')
  await create(second, '别处的对话')
  // one that keeps what it remembers writes it after a second
  await new Promise((resolve) => setTimeout(resolve, 1_500))
  await second.stop()
  // Writing would have replaced the link with a regular file. openFolder() threw before setting
  // `folder`, so neither the timer nor the exit writes.
  expect(lstatSync(file).isSymbolicLink()).toBe(true)
  renameSync(`${file}.held`, file)
  expect(await list(await start(folder))).toContain('昨天的对话')
})

test('a service that was killed leaves its folder to the next one, whoever has its process number by then', async () => {
  const folder = newFolder()
  const first = await start(folder)
  await create(first)
  await first.stop()
  // The lock now names a live process, this test's own, with its true beginning. The process alone
  // would make the folder look taken; the port in the `port` file shows that its owner is gone.
  writeFileSync(join(folder, 'owner.lock'), `${process.pid} ${beginOf(process.pid)}`)
  expect(await list(await start(folder))).toContain('昨天的对话')
})

test('any page may say that a session has ended, and only one that can have been open is kept', async () => {
  const folder = newFolder()
  const first = await start(folder)
  const account = Buffer.from('13912345678').toString('base64url')
  const stranger = Buffer.from('13900000000').toString('base64url')
  // Only the first has a known account and a key of plausible length; the others have too long a
  // key, an unknown account, or no such form at all.
  const told = [
    `${account}.${'k'.repeat(12)}`,
    `${account}.${'m'.repeat(5000)}`,
    `${stranger}.${'n'.repeat(12)}`,
    'other',
  ]
  for (const session of told) await first.send(`sso/SSOService/login/do-logout?ssoSessionId=${session}`)
  await first.stop()
  const written = readFileSync(join(folder, 'memory'), 'latin1')
  // These sessions are plain ASCII and are serialized with one byte per character, so a latin1
  // search finds them as they stand.
  expect(told.map((session) => written.includes(session))).toEqual([true, false, false, false])
})
