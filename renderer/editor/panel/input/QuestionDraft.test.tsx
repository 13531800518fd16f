import { beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { QuestionDraft } from './QuestionDraft'

const DICTS = {
  sizes: [{ id: 1, size: '1280x720', description: '16:9' }],
  styles: [{ id: 1, key: 'oil', description: '油画' }],
  defaultSize: '1280x720',
  defaultStyle: 'oil',
}
const ask = vi.fn((): string | null => null)
let draft: QuestionDraft
/**
 * Set when the upload service is called; calling it lets the upload that hangs come to its end.
 */
let finishUpload: ((answer: unknown) => void) | undefined
const open = (key: string): QuestionDraft =>
  new QuestionDraft({
    chat: { key, chatId: 1, ask } as never,
    services: {
      attachmentApiService: { uploadDocument: () => new Promise((resolve) => (finishUpload = resolve)) },
      apiFactory: { getImageDictsService: () => ({ getImageDicts: async () => ({ code: 200, data: DICTS }) }) },
    } as never,
    hint: '输入消息...',
  })

beforeEach(() => {
  document.body.replaceChildren()
  ask.mockClear()
  draft = open('')
  document.body.append(draft.field.view.dom)
  draft.field.view.focus()
})

/**
 * Three chips: the one that makes it a picture at once, then style and shape, which follow when
 * the sizes and styles have come.
 */
const drawn = () => vi.waitFor(() => expect(draft.state.tags).toHaveLength(3))
const ends = (count: number): string => '{Backspace}'.repeat(count)

test('pasted lines stay lines, and nothing is lost before the question is taken', () => {
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', '一\r\n\r\n二')
  clipboardData.setData('text/html', '<b>一</b>')
  draft.field.view.dom.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  expect(draft.state.text).toBe('一\n\n二')
  // The first `send` is refused and must leave the text alone; the second is accepted and empties
  // the field.
  ask.mockReturnValueOnce('忙')
  expect([draft.send(), draft.state.text]).toEqual(['忙', '一\n\n二'])
  expect([draft.send(), draft.state.text]).toEqual([null, ''])
  draft.write('字'.repeat(4_001))
  expect([draft.send(), draft.state.text.length]).toEqual(['超出 1 字，最多 4000 字', 4_001])
})

test('a question waits for the file that is on its way', async () => {
  draft.write('看看这个')
  draft.attach([new File(['文字'], '稿子.pdf', { type: 'application/pdf' })])
  expect([draft.send(), draft.state.text]).toEqual(['文件上传中，请稍候...', '看看这个'])
  expect(ask).not.toHaveBeenCalled()
  await vi.waitFor(() => expect(finishUpload).toBeDefined())
  finishUpload?.({ code: 200, data: { fileId: 'f', url: 'http://127.0.0.1/f' } })
  await vi.waitFor(() => expect(draft.uploads.stored).toHaveLength(1))
  expect(draft.send()).toBe(null)
  expect(ask).toHaveBeenCalledWith(expect.objectContaining({ attachments: [expect.objectContaining({ fileId: 'f' })] }))
})

test('a picture is asked for with its style and size, until their chips are deleted', async () => {
  await draft.drawPicture({ quote: '一只猫' })
  await drawn()
  expect(draft.state.text).toBe('一只猫  图片风格为 油画 比例 16:9')
  draft.send()
  expect(ask).toHaveBeenLastCalledWith(expect.objectContaining({ instruction: 'AI生图', size: '1280x720' }))
  expect(draft.state).toMatchObject({ text: '', tags: [], quote: '' })

  await draft.drawPicture()
  await drawn()
  // The first Backspace takes the space that was put behind the last chip, the second the chip
  // itself. The word before it stays, as the question is still one for a picture.
  await userEvent.keyboard(ends(2))
  expect(draft.state.tags.map(({ type }) => type)).toEqual(['image-generation', 'style'])
  expect(draft.state.text).toMatch(/比例$/)
  draft.send()
  expect(ask).toHaveBeenLastCalledWith(expect.objectContaining({ instruction: 'AI生图', size: undefined }))
})

test('a new line takes the place of selected words; chips that come later leave the cursor where it is', async () => {
  draft.write('一二三')
  // Position 1 is before the first character, so 2 to 3 is the middle one.
  draft.field.commands.setTextSelection({ from: 2, to: 3 })
  await userEvent.keyboard('{Shift>}{Enter}{/Shift}')
  expect(draft.state.text).toBe('一\n三')
  const drawing = draft.drawPicture()
  // `drawPicture` has put in its first chip by now and waits for the sizes and styles: the cursor
  // moves in between.
  draft.field.commands.setTextSelection(1)
  await drawing
  await userEvent.keyboard('头')
  expect(draft.state.text).toMatch(/^头一/)
})

test('without its first chip the question is a plain one again, and keeps its words', async () => {
  await userEvent.keyboard('画猫')
  await draft.drawPicture()
  await drawn()
  // The two characters take positions 1 to 3 and the chip 3 to 4, so 4 is right behind the chip.
  draft.field.commands.setTextSelection(4)
  await userEvent.keyboard(ends(1))
  expect(draft.state).toMatchObject({ text: '画猫', tags: [], quoteImage: null })
  draft.send()
  expect(ask).toHaveBeenLastCalledWith(expect.not.objectContaining({ instruction: 'AI生图' }))
})

test('what was not sent is there again when its conversation opens, and in no other', async () => {
  const first = open('一')
  first.write('画猫')
  await first.drawPicture()
  await vi.waitFor(() => expect(first.state.tags).toHaveLength(3))
  first.uploads.put([{ name: '猫.png', status: 'ready', stored: { fileId: 'f' } }])
  first.dispose()
  expect(open('二').state.text).toBe('')
  const again = open('一')
  expect(again.state).toEqual(first.state)
  again.send()
  expect(ask).toHaveBeenLastCalledWith(expect.objectContaining({ attachments: [{ fileId: 'f' }], size: '1280x720' }))
  // Disposing after sending keeps the emptied draft in place of the full one.
  again.dispose()
  expect(open('一').state).toMatchObject({ text: '', tags: [] })
})
