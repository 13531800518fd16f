/*
 * Drives a coordinator that has three models rewrite one selected passage, against a real Tiptap
 * editor and a chat service whose answers the test sends by hand. `begin` selects the passage,
 * starts the rewrite and waits until the instruction has been answered. From then on a test feeds
 * the streams by model number, in any order, and reads the outcome from the newest chat message or
 * the editor's text. The editor is shared, so `begin` sets its content anew and each test disposes
 * of its coordinator.
 */
import { Editor } from '@tiptap/core'
import { expect, test, vi } from 'vitest'
import type { ChatStreamEvent } from '../../../../shared/service/editor'
import type { RewriteOptions } from '../../chat/ChatApiService'
import type { EditorChatMessage } from '../../chat/EditorChatMessage'
import { createEditorExtensions } from '../../document/extensions'
import { MultiModelRewriteCoordinator } from './MultiModelRewriteCoordinator'

const editor = new Editor({ element: document.createElement('div'), extensions: createEditorExtensions() })

interface Stream {
  send: (event: ChatStreamEvent) => void
  end: () => void
  fail: () => void
  requestId?: string
}

/** The middle one of three paragraphs is being rewritten. */
async function begin(answer = { code: 200, message: '', data: '选一个' }) {
  editor.commands.setContent('<p>前</p><p>中间</p><p>后</p>')
  // Position 3 opens the second paragraph, so 4 to 6 covers exactly its two characters.
  editor.commands.setTextSelection({ from: 4, to: 6 })
  const messages = new Map<string, EditorChatMessage>()
  const streams = new Map<number, Stream>()
  // Reporting the choice fails here, yet `selectModel` must still return null and change the text.
  const recordResultSelect = vi.fn(() => Promise.reject(new Error('busy')))
  const rewrites = new MultiModelRewriteCoordinator({
    chat: { chatId: 1, put: (message) => void messages.set(message.id, message) },
    services: {
      chatApiService: {
        sendRewriteRequest: (_passage, { modelSequence = 0, onEvent, requestId, abortSignal }: RewriteOptions) =>
          new Promise((end, reject) => {
            // Stopping ends the request quietly, without an error and without `message_end`.
            abortSignal?.addEventListener('abort', () => end())
            // A retry overwrites the entry of its model, so whatever is needed of the old stream
            // must be read before.
            streams.set(modelSequence, { send: onEvent, end, requestId, fail: () => reject(new Error('断了')) })
          }),
      },
      apiFactory: {
        getInstructionService: () => ({ recordResultSelect, getCopyWritingInstruction: () => Promise.resolve(answer) }),
      },
    },
  })
  rewrites.setEditor(editor)
  expect(rewrites.startMultiModelRewrite('润色')).toBe(null)
  // A Map keeps a key's place when its value is replaced, so this is the message added last, in
  // its latest state.
  const shown = () => [...messages.values()].at(-1)!
  // A refused instruction leaves this phase too, so the wait ends for both outcomes.
  await expect.poll(() => shown().content.rewriteGroup?.phase).not.toBe('instruction')
  const write = (id: number, content: string): void => {
    streams.get(id)!.send({ event: 'message', content, messageId: `m${id}` })
    streams.get(id)!.send({ event: 'message_end' })
    streams.get(id)!.end()
  }
  return { rewrites, streams, shown, write, recordResultSelect }
}

test('the chosen version takes the place of the passage, another one its place, and undo brings it back', async () => {
  const { rewrites, shown, write, recordResultSelect } = await begin()
  write(1, '甲')
  write(2, '乙')
  await expect.poll(() => shown().content.rewriteGroup?.models[1]?.status).toBe('completed')
  // The passage moves from 4–6 to 5–7, and the cursor goes elsewhere, so neither the old positions
  // nor the selection lead to it.
  editor.commands.insertContentAt(1, '最')
  editor.commands.setTextSelection(2)
  // 甲 shortens the passage to 5–6. 乙 must replace that range, as 5–7 would now reach past the
  // paragraph's end.
  for (const id of [1, 2]) expect(rewrites.selectModel(shown().id, id)).toBe(null)
  expect(editor.getText({ blockSeparator: '|' })).toBe('最前|乙|后')
  expect(shown().content.rewriteGroup?.selectedModelId).toBe(2)
  expect(recordResultSelect).toHaveBeenLastCalledWith('m2', 1)
  // Each choice is an undo step of its own, and the typed 最 stays.
  editor.chain().undo().run()
  editor.chain().undo().run()
  expect(editor.getText({ blockSeparator: '|' })).toBe('最前|中间|后')
  rewrites.dispose()
})

test('one version fails without the others, and is written again', async () => {
  const { rewrites, streams, shown, write } = await begin()
  const statuses = () => shown().content.rewriteGroup?.models.map(({ status }) => status)
  streams.get(2)!.fail()
  write(1, '甲')
  // Model 3 is still writing, so a second rewrite is turned away with a message instead of null.
  expect(rewrites.startMultiModelRewrite('缩写')).toMatch('正在生成')
  write(3, '丙')
  await expect.poll(statuses).toEqual(['completed', 'error', 'completed'])
  const { requestId } = streams.get(2)!
  rewrites.retry(shown().id, 2)
  // The repeated request carries the same id as the failed one.
  expect(streams.get(2)!.requestId).toBe(requestId)
  write(2, '乙')
  await expect.poll(statuses).toEqual(['completed', 'completed', 'completed'])
  rewrites.dispose()
})

test('a rewrite that is stopped keeps what it has, and makes way for the next', async () => {
  const { rewrites, streams, shown, write } = await begin()
  const statuses = () => shown().content.rewriteGroup?.models.map(({ status }) => status)
  write(1, '甲')
  streams.get(2)!.send({ event: 'message', content: '半' })
  await expect.poll(statuses).toEqual(['completed', 'generating', 'generating'])
  rewrites.stop()
  // Model 2 had sent half a text and model 3 nothing; both count as stopped, while the finished
  // one stays completed.
  await expect.poll(statuses).toEqual(['completed', 'stopped', 'stopped'])
  rewrites.retry(shown().id, 3)
  await expect.poll(() => rewrites.store.getState().isWriting).toBe(true)
  rewrites.stop()
  await expect.poll(() => rewrites.store.getState().isWriting).toBe(false)
  editor.commands.setTextSelection({ from: 1, to: 2 })
  expect(rewrites.startMultiModelRewrite('缩写')).toBe(null)
  await expect.poll(statuses).toEqual(['generating', 'generating', 'generating'])
  rewrites.dispose()
})

test('a rewrite that is refused says why', async () => {
  const { rewrites, shown } = await begin({ code: 20001, message: '今日次数已用完', data: '' })
  expect(shown().content.rewriteGroup).toMatchObject({ phase: 'error', error: '今日次数已用完' })
  rewrites.dispose()
})

test('a passage that is no longer there is not put anywhere else', async () => {
  const { rewrites, shown, write } = await begin()
  write(1, '甲')
  await expect.poll(() => shown().content.rewriteGroup?.models[0]?.status).toBe('completed')
  // Replacing the whole document removes the passage, so choosing must return a message and leave
  // the new text alone.
  editor.commands.setContent('<p>别的文章</p>')
  expect(rewrites.selectModel(shown().id, 1)).toMatch('不在')
  expect(editor.getText().trim()).toBe('别的文章')
  rewrites.dispose()
})
