/*
 * Tests the editor's part of the service over HTTP: documents made from answers, their versions,
 * the editor's chat and the form of its errors. One client serves all tests, so a speed set in one
 * stays for the next unless it is put back. Tests that need a document get a new conversation from
 * openDocument, which keeps their histories apart.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { olderAnswerPaths } from '../shared/service/answerStreams'
import type { DialogTreeItem } from '../shared/service/conversations'
import type { ArticleRecord, ChatHistoryResponse, EditorApiResponse, VersionItem } from '../shared/service/editor'
import { startService, type TestClient } from './testClient'

let client: TestClient
beforeAll(async () => void (client = await startService()))
afterAll(() => client.stop())

/**
 * Gives the whole envelope, unlike client.data, since the tests look at code and message too.
 */
const ask = async <T>(path: string, body?: object) =>
  (await (await client.send(`vedrix/${path}`, body)).json()) as EditorApiResponse<T>

/** Asks for a document in the chat, and for its file as the editor does. */
async function openDocument(question: string, path = 'zidezeze-chat/u/chat_message/chat', more = {}) {
  const { id } = await client.data<{ id: number }>('zidezeze-laptop/u/chat-list/v1/create-chat-list', {})
  const chatId = String(id)
  // Reading the text to its end waits until the answer is complete; only then is the history asked
  // for.
  await (await client.send(path, client.form({ chatId, text: question, ...more }))).text()
  // A function, not a value, so that a test can read the history again after saving.
  const history = async () =>
    (await client.data<DialogTreeItem[]>(`zidezeze/u/chat_history/all/${chatId}`)).flatMap(
      ({ historyList }) => historyList,
    )
  const sid = String((await history()).at(-1)?.sid)
  const { data } = await ask<ChatHistoryResponse>(`chat/history/chain?chatId=${chatId}&sid=${sid}`)
  // The file hangs on the first attachment of the first answer. If a part of the path is missing,
  // the id is empty and the test fails at its later requests.
  const fileId = data?.historyList?.[0]?.answer?.[0]?.choices?.[0]?.attachments?.[0]?.fileId ?? ''
  return { chatId, fileId, history }
}

test('any answer becomes a document; once saved, it is named by the answer and has one version more', async () => {
  // Stars and underscores are Markdown marks; the title has to come back with them unchanged.
  const question = '旧式回答：纸箱 10*15*20cm，型号 A_12_B'
  const { fileId, history } = await openDocument(question)
  const read = () => ask<ArticleRecord>(`article/file/${fileId}`)
  const first = await read()
  expect(first).toMatchObject({ code: 200, data: { title: question, version: 1 } })
  // Before the first save the history says nothing of a document.
  expect((await history()).at(-1)?.extension).toBeUndefined()

  const text = { title: '新的标题', content: '新的内容', richContent: '<p>新的内容</p>' }
  await ask('article/file/update', { fileId, ...text })
  // Saved twice with the same text: the second call must add nothing, so the version below is 2
  // and not 3.
  await ask('article/file/update', { fileId, ...text })
  expect((await read()).data).toMatchObject({ ...text, version: 2 })
  expect((await history()).at(-1)?.extension).toMatchObject([{ application: 'vedrix', data: [{ title: '新的标题' }] }])
  // The first version must still be readable, unchanged by the save.
  expect((await ask<ArticleRecord>(`article/file/${fileId}?version=1`)).data?.content).toBe(first.data?.content)
})

test('a size in the heading of an answer stays in the title', async () => {
  // Here the title is a form field of its own, sent to an older path, and the question doesn't
  // contain it.
  const { fileId } = await openDocument('写一篇介绍', olderAnswerPaths.article, { title: '纸箱 10*15*20cm' })
  const { data } = await ask<ArticleRecord>(`article/file/${fileId}`)
  expect(data?.title).toBe('纸箱 10*15*20cm')
})

test('the manual has versions of every kind', async () => {
  const { fileId } = await openDocument('写成文档')
  const { data } = await ask<{ versions: VersionItem[] }>(`article/file/${fileId}/versions`)
  expect(data?.versions.map(({ version }) => version)).toEqual([7, 6, 5, 4, 3, 2, 1])
  // Versions 2 and 1 are not compared. The texts stay in the order asked for, so the one `false`
  // further down belongs to version 4.
  const texts = await Promise.all(
    [7, 6, 5, 4, 3].map(
      async (version) => (await ask<ArticleRecord>(`article/file/${fileId}?version=${version}`)).data,
    ),
  )
  // a change that doesn't fit the text would leave two versions alike
  expect(new Set(texts.map((text) => text?.content)).size).toBe(5)
  expect(texts.map((text) => Boolean(text?.richContent))).toEqual([true, true, true, false, true])
})

test('a question in the editor stands in its history at once, and once, however often it is asked', async () => {
  const { chatId } = await openDocument('旧式回答')
  const send = (more?: object) =>
    client.send('vedrix/article/v1/chat/completions', { chatId, content: '慢慢画', ...more })
  const asked = async () => {
    const { data } = await ask<ChatHistoryResponse>(`chat/history/chain?chatId=${chatId}`)
    // The first entry is left out because it is the question that made the document. Wrapping and
    // flattening counts a single answer as 1 and an empty list as 0.
    return data?.historyList?.slice(1).map(({ question, answer }) => [question?.content, [answer].flat().length])
  }
  // Slow enough that the answer is still under way when the history is read; the speed is put back
  // before the repeats.
  await client.control.setSpeed(1)
  const stream = await send({ requestId: 'one', instruction: 'AI生图' })
  expect(await asked()).toEqual([['慢慢画', 0]])
  await stream.body?.cancel()
  await client.control.setSpeed(500)
  // The same question again by its id, by id with flushMessage, and by flushMessage without an id:
  // none of them may add an entry, and the answer must be there once.
  for (const more of [{ requestId: 'one' }, { requestId: 'one', flushMessage: true }, { flushMessage: true }])
    await (await send(more)).text()
  expect(await asked()).toEqual([['慢慢画', 1]])
  // The same words under a new id are a new question.
  await (await send({ requestId: 'two' })).text()
  expect(await asked()).toHaveLength(2)
})

// Covers both sources of errors: a refusal that the service makes itself for an unknown file, and
// a fault set through control for one call.
test('refusals and faults speak the form of the editor service', async () => {
  expect(await ask('article/file/000000000000000000000000')).toMatchObject({
    code: 40000,
    message: '文档不存在或已被删除',
  })
  await client.control.fail({ path: 'vedrix/image/dicts', code: 500, desc: '服务繁忙', times: 1 })
  expect(await ask('image/dicts')).toMatchObject({ code: 500, message: '服务繁忙' })
})
