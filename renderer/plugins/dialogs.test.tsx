/*
 * Browser tests that show the plugin dialogs on a faked host and service and work them through the
 * controls a user sees. Most tests spread one shared set of mocked props into a dialog and read
 * from those mocks what it asked or hid; one shows the plugin manager instead and opens the dialog
 * through its atom. Calls are forgotten and the host is faked anew before each test, and what was
 * shown is taken down after it.
 */
import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { ControlProps } from '../chat'
import { refuseToLeave } from '../conversationList'
import { STRAND_PLUGINID } from '../markdown'
import { fakeHost, fakeService } from '../shell/fakeSurroundings'
import { endShow, showForTest } from '../shell/showForTest'
import { OperationArticleModal } from './article/OperationArticleModal'
import { BidPluginModal } from './bids/BidPluginModal'
import { MailPluginModal } from './mail/MailPluginModal'
import { PluginManager } from './PluginManager'
import { openDialogAtom } from './state'
import { TranslatePluginModal } from './translation/TranslatePluginModal'

vi.mock('./storing', () => ({
  storeReference: vi.fn(),
  storeInspected: vi.fn(),
  // An empty file is how a test makes one upload fail. Other files get an address built from the
  // queue's id and not from the name, so two files of one name still have two addresses.
  storeFile: async ({ id, size }: { id: string; size: number }) => {
    if (size === 0) throw new Error('empty')
    return `https://store.test/${id}`
  },
}))

/**
 * hideWhile hands its promise back, so that a test can find it in `mock.results` and wait for its
 * end. clearAllMocks forgets the calls but keeps this implementation.
 */
const dialog = { isOpen: true, ask: vi.fn(), onClose: vi.fn(), hideWhile: vi.fn((work: Promise<void>) => work) }
const press = (name: string) => page.getByRole('button', { name }).click()

beforeEach(() => void vi.clearAllMocks())
beforeEach(() => void fakeHost())
afterEach(endShow)

function drop(...files: [name: string, text: string][]): void {
  const dataTransfer = new DataTransfer()
  for (const [name, text] of files) dataTransfer.items.add(new File([text], name))
  const place = page.getByRole('button', { name: '点击上传' }).element()
  // The event bubbles up from the upload button, so an element around the button can take the
  // drop.
  place.dispatchEvent(new DragEvent('drop', { bubbles: true, cancelable: true, dataTransfer }))
}

test('bids of the same name are two; one that fails leaves the list; a failed comparison says so', async () => {
  const compared: unknown[] = []
  fakeService({
    '/biaoshu/result': ({ fileUrls }) => {
      compared.push(fileUrls)
      throw new Error('人太多了')
    },
  })
  showForTest(<BidPluginModal {...dialog} />)
  await expect.element(page.getByRole('button', { name: '点击上传' })).toBeVisible()
  // Four files are dropped, two of them with one name, and the empty one fails. That leaves three,
  // which the next press must refuse as too few; 丙.docx then makes four.
  drop(['标书.pdf', '一'], ['标书.pdf', '二'], ['乙.pdf', '三'], ['空.pdf', ''])
  await expect.element(page.getByText('上传失败，请重试')).toBeVisible()
  await press('开始评标')
  await expect.element(page.getByText('标书数量不够')).toBeVisible()
  drop(['丙.docx', '四'])
  // Waits for all four uploads to end, because a press before that would not reach the comparison.
  await expect.poll(() => page.getByText('上传完成').elements()).toHaveLength(4)
  await press('开始评标')
  await expect.element(page.getByText('人太多了')).toBeVisible()
  // The dialog has to pass on a promise that rejects: that is what tells hideWhile to show it
  // again.
  await expect(dialog.hideWhile.mock.results[0]?.value).rejects.toThrow()
  // Equal addresses would fall together in the set, so a size of 4 shows that both files named
  // 标书.pdf were sent.
  expect(new Set(compared[0] as string[]).size).toBe(4)
})

test('a hot topic that could not be judged can be picked again; one without a text is written from its title', async () => {
  let isDown = true
  fakeService({
    '/titles_page': () => ({ records: [{ id: 1, title: '城市夜骑' }], pages: 1 }),
    '/category_by_content': () => {
      if (isDown) throw new Error('太忙了')
      return ['旅行']
    },
  })
  showForTest(<OperationArticleModal {...dialog} />)
  await page.getByText('实时热点创作').click()
  await press('城市夜骑')
  await expect.element(page.getByText('太忙了')).toBeVisible()
  isDown = false
  await press('城市夜骑')
  // The whole list of calls is compared, so exactly one question may have been asked: the pick
  // that failed must not have asked anything.
  await expect
    .poll(() => dialog.ask.mock.calls)
    .toMatchObject([
      [
        {
          text: '城市夜骑',
          article: { title: '城市夜骑', content: '', category: '旅行', style: '', expectWordNum: 800 },
        },
      ],
    ])
})

test('what is written in a dialog holds the page, also while it is on its way', async () => {
  // dispatchEvent returns false when a listener prevented the event, which is how a page asks to
  // be kept. The negation makes that true.
  const isPageHeld = (): boolean => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }))
  showForTest(<MailPluginModal {...dialog} />)
  const field = page.getByRole('textbox').first()
  await expect.element(field).toBeVisible()
  expect(isPageHeld()).toBe(false)
  await field.fill('写到一半')
  expect(isPageHeld()).toBe(true)
  // Closed but still mounted, as while a question is on its way: the field is gone, yet the text
  // is still held, so the page must stay held until endShow unmounts the dialog.
  showForTest(<MailPluginModal {...dialog} isOpen={false} />)
  await expect.element(field).not.toBeInTheDocument()
  expect(isPageHeld()).toBe(true)
  endShow()
  expect(isPageHeld()).toBe(false)
})

test('a hot topic may begin another conversation, whatever is written in the other form', async () => {
  fakeService({
    '/titles_page': () => ({ records: [{ id: 1, title: '城市夜骑' }], pages: 1 }),
    '/category_by_content': () => ['旅行'],
    '': () => ({}),
  })
  // Resolves true only if nothing refuses to leave at the moment of sending. The same
  // refuseToLeave is true after the typing below, so the final `value: true` shows that picking
  // the topic lifted that hold.
  const handleSendBtnClick = vi.fn(async () => !refuseToLeave())
  const chat = { handleSendBtnClick, conversationStarted: true, dialogEnable: 0 }
  showForTest(<PluginManager {...({ chat } as unknown as ControlProps)} />)
  getDefaultStore().set(openDialogAtom, { pluginId: STRAND_PLUGINID, isAgain: true })
  await page.getByRole('textbox', { name: '创作要点' }).fill('写到一半')
  expect(refuseToLeave()).toBe(true)
  await page.getByText('实时热点创作').click()
  await press('城市夜骑')
  await expect.poll(() => handleSendBtnClick.mock.settledResults).toEqual([{ type: 'fulfilled', value: true }])
})

test('whoever comes back to a text that is to be translated writes on', async () => {
  showForTest(<TranslatePluginModal {...dialog} />)
  const field = page.getByRole('textbox', { name: '需要翻译的内容' })
  await field.fill('今天')
  await page.getByText('图片翻译').click()
  await expect.element(field).not.toBeInTheDocument()
  await page.getByText('文本翻译', { exact: true }).click()
  await expect.element(field).toBeVisible()
  // Nothing clicks into the field before this key. The '!' arrives behind 今天 only if the field
  // took the focus by itself, with the caret at the end.
  await userEvent.keyboard('!')
  await expect.element(field).toHaveValue('今天!')
})
