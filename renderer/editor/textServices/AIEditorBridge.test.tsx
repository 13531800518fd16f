import { Editor } from '@tiptap/core'
import { expect, test } from 'vitest'
import { createEditorExtensions } from '../document/extensions'
import { AIEditorBridge } from './AIEditorBridge'
import { EditorService } from './EditorService'

function openDocument(html: string) {
  const editor = new Editor({ element: document.createElement('div'), extensions: createEditorExtensions() })
  editor.commands.setContent(html)
  let finish = (_text: string): void => undefined
  const answer = () => new Promise<string>((resolve) => (finish = resolve))
  const bridge = new AIEditorBridge(
    {
      editorService: new EditorService(editor),
      chatService: { sendMessage: answer },
      rewriteService: { rewriteText: answer, expandText: answer, compressText: answer },
      completionService: { completeText: answer },
    },
    { chatId: 1 },
  )
  return { editor, bridge, finish: (text: string) => finish(text) }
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
