/*
 * Checks a running service from outside: how older answers branch into versions, how a drawing
 * survives a change of protocol, and how signed files are stored and read. One client is started
 * before the tests and shared by them. Each conversation test creates its own conversation, and
 * the sid that ask returns links one request to the next.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { DialogTreeItem } from '../shared/service/conversations'
import type { UploadSignature } from '../shared/service/files'
import { startService, type TestClient } from './testClient'

const ASK = 'zidezeze-chat/u/chat_message/chat'
const AGAIN = 'zidezeze-chat/u/chat_message/reAnswer'
let client: TestClient

// Without void the hook would return the client, and Vitest takes a function returned from here as
// a cleanup.
beforeAll(async () => void (client = await startService()))
afterAll(() => client.stop())

/** The frames of an older answer, with its text decoded. */
async function ask(fields: Record<string, string>, path = ASK) {
  // A blank line ends each event, and the empty rest after the last one is dropped. Frames before
  // <end> are Base64 text; the frame after it begins with the sid.
  const body = await (await client.send(path, client.form(fields))).text()
  const frames = body.split('\n\n').flatMap((event) => (event ? [event.replace('data: ', '')] : []))
  const end = frames.indexOf('<end>')
  const pieces = frames.slice(0, end).map((frame) => Buffer.from(frame, 'base64').toString())
  return {
    text: pieces.filter((piece) => !/^(```|<deep_r7>)/.test(piece)).join(''),
    sid: frames[end + 1]?.split('<sid>')[0] ?? '',
  }
}

test('an answer given again stays beside its other versions, and what followed each comes back with it', async () => {
  const { id } = await client.data<{ id: number }>('zidezeze-laptop/u/chat-list/v1/create-chat-list', {})
  const chatId = String(id)
  const tree = async (version: string) =>
    client.data<DialogTreeItem>('zidezeze/u/chat_history/tree', client.form({ type: '0', id: version }))
  const first = await ask({ chatId, text: '旧式回答' })
  const after = await ask({ chatId, text: '然后呢', sid: first.sid })
  // The history alternates question and answer, so the fourth item is the second answer.
  const [, , , followUp] = (await tree(first.sid)).historyList!
  expect(followUp).toMatchObject({ sid: after.sid, message: after.text })

  // only the last answer can be given again
  const again = await ask({ chatId, text: '然后呢', sid: after.sid, edit: 'false' }, AGAIN)
  // Asked by the new sid, the history holds the same question once, followed by the new answer.
  // Both versions are listed as brothers, and asking by the old sid still ends at the old answer.
  const { historyList = [] } = await tree(again.sid)
  expect(historyList.map(({ message }) => message)).toEqual(['旧式回答', first.text, '然后呢', again.text])
  expect(historyList.at(-1)?.brotherIds).toEqual([after.sid, again.sid])
  expect((await tree(after.sid)).historyList?.at(-1)?.sid).toBe(after.sid)
})

test('a picture that was drawn stays in a conversation that goes on in the newer protocol', async () => {
  const { id } = await client.data<{ id: number }>('zidezeze-laptop/u/chat-list/v1/create-chat-list', {})
  await ask({ chatId: String(id), text: '画一张' })
  const options = JSON.stringify({ chatOption: { routeVersion: 'v2' } })
  // Reading the body to its end waits for the answer to finish before the history is fetched.
  await (await client.send(ASK, client.form({ chatId: String(id), text: '猫', options }))).text()
  const [tree] = await client.data<DialogTreeItem[]>(`zidezeze/u/chat_history/all/${id}`)
  const [, drawn] = tree!.newHistory!.messages!
  expect(drawn?.content).toMatch(/画好了[^]*scene-morning[^]*清晨的山谷/)
})

test('a file goes into the store only as it was signed, and comes back whole and in pieces', async () => {
  const content = Buffer.from('一份很短的文件')
  const { url, authorization, date, host } = await client.data<UploadSignature>(
    'zidezeze/oss/sign',
    client.form({ fileName: '1766000000000.txt' }),
  )
  // The header is given apart from the signed values in the address, so that each can be spoiled
  // while the other stays right.
  const put = (header: string, address = url) =>
    fetch(`${address}&authorization=${btoa(authorization)}&date=${date}&host=${host}`, {
      method: 'POST',
      headers: { Authorization: header },
      body: content,
    })
  expect((await put(`x${authorization}`)).status).toBe(403)
  expect((await put(authorization, url.replace('.txt', '.exe'))).status).toBe(403)
  const { data } = (await (await put(authorization)).json()) as { data: { link: string } }
  expect(await (await fetch(data.link)).text()).toBe(content.toString())
  // Both ends of a range count, and each of these characters takes three bytes in UTF-8: bytes 3
  // to 5 are the second character.
  const piece = await fetch(data.link, { headers: { Range: 'bytes=3-5' } })
  expect([piece.status, await piece.text()]).toEqual([206, '份'])
})
