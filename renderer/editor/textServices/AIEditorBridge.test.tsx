import { Editor } from '@tiptap/core'
import { expect, test } from 'vitest'
import { createEditorExtensions } from '../document/extensions'
import { AIEditorBridge } from './AIEditorBridge'
import { EditorService } from './EditorService'

function openDocument(html: string, enableStreamingInsert = false) {
  const editor = new Editor({ element: document.createElement('div'), extensions: createEditorExtensions() })
  editor.commands.setContent(html)
  let finish = (_text: string): void => undefined
  let fail = (_error: Error): void => undefined
  let progress: ((text: string) => void) | undefined
  const answer = (...[, , hooks]: unknown[]) =>
    new Promise<string>((resolve, reject) => {
      const { onProgress, onStream } = (hooks ?? {}) as Record<string, typeof progress>
      progress = onProgress ?? onStream
      finish = resolve
      fail = reject
    })
  const bridge = new AIEditorBridge(
    {
      editorService: new EditorService(editor),
      chatService: { sendMessage: answer },
      rewriteService: { rewriteText: answer, expandText: answer, compressText: answer },
      completionService: { completeText: answer },
    },
    { chatId: 1, enableStreamingInsert },
  )
  return {
    editor,
    bridge,
    finish: (text: string) => finish(text),
    grow: (text: string) => progress?.(text),
    fail: () => fail(new Error('断了')),
  }
}

test('a command replaces what was selected when it began; another one waits for its turn', async () => {
  const { editor, bridge, finish } = openDocument('<p>前中后</p>')
  await expect(bridge.executeAICommand({ type: 'expand' })).rejects.toThrow('请选择要扩展的文本')
  editor.commands.setTextSelection({ from: 2, to: 3 })
  const running = bridge.executeAICommand({ type: 'translate' })
  await expect(bridge.chatToEditor('写')).rejects.toThrow('正在进行中')
  editor.commands.setTextSelection(1)
  finish('middle')
  expect(await running).toMatchObject({ originalText: '中', newText: 'middle' })
  expect(editor.getText().trim()).toBe('前middle后')
  expect(bridge.getStats()).toMatchObject({ totalEdits: 2, successRate: 50 })
})

test('the context of the cursor is told where line breaks, pictures and empty lines stand before it', () => {
  const { editor } = openDocument('<p>8000<br>3 号楼</p><img src="https://a.example/1.png"><p></p><p>二三</p>')
  const service = new EditorService(editor)
  editor.commands.setTextSelection(editor.state.doc.content.size - 2)
  const { beforeCursor, afterCursor } = service.getContext()
  expect(beforeCursor).toMatch(/^8000\n3 号楼\n+二$/)
  expect(beforeCursor + afterCursor).toBe(service.getText())
  let originalText: unknown
  service.on('contentReplaced', (news) => ({ originalText } = news as { originalText: string }))
  service.replaceSelection('新', { from: 1, to: 10 })
  expect(originalText).toBe('8000\n3 号楼')
})

test('an answer comes to the cursor, and its context is what stands around that', async () => {
  const { editor, bridge, finish } = openDocument('<p>一</p><p>二三</p>')
  editor.commands.setTextSelection(5)
  expect(new EditorService(editor).getContext()).toMatchObject({
    beforeCursor: '一\n二',
    afterCursor: expect.stringMatching(/^三/),
    currentLine: '二三',
  })
  const running = bridge.chatToEditor('写')
  finish('新')
  await running
  expect(editor.getText({ blockSeparator: '|' })).toMatch(/^一\|二新三/)
})

test.each([
  ['rewrite', '前甲后', '前甲乙|丙后'],
  ['chat', '前中甲后', '前中甲乙|丙后'],
  ['complete', '前中甲后', '前中甲乙|丙后'],
] as const)('%s is written while it comes, as one step, and taken back if it breaks', async (type, begun, whole) => {
  const { editor, bridge, finish, grow, fail } = openDocument('<p>前中后</p>', true)
  const text = () => editor.getText({ blockSeparator: '|' })
  const begin = () => {
    editor.commands.setTextSelection({ from: 2, to: 3 })
    const running = bridge.executeAICommand({ type })
    grow('甲')
    expect(text()).toBe(begun)
    editor.commands.setTextSelection(1)
    grow('甲乙\n\n')
    return running
  }
  const first = begin()
  finish('甲乙\n\n丙')
  await first
  expect(text()).toBe(whole)
  editor.commands.undo()
  expect(text()).toBe('前中后')

  const second = begin()
  fail()
  await expect(second).rejects.toThrow('断了')
  expect(text()).toBe('前中后')
})
