/*
 * Runs a real article with saving started against a service answered from local variables, and
 * plays the outside world by hand: another tab through a second BroadcastChannel of the same name,
 * the window through dispatched events. Saving is started before a document is opened, so its
 * listeners are there for all that follows. The function it returns has to be called in the end,
 * or its listeners and timer would reach into the next test.
 */
import { Editor } from '@tiptap/core'
import { expect, test, vi } from 'vitest'
import type { ArticleService } from '../records'
import { ArticleSaves } from './ArticleSaves'
import { createEditorExtensions } from './extensions'
import { FakeSheet } from './FakeSheet'
import { OpenArticle, type Writer } from './OpenArticle'
import { startSaving } from './startSaving'

const FILE = 'a'.repeat(24)

test('what another tab saves while this one is still taking its last text is taken, too', async () => {
  let stored = { content: '一', uploadTime: 1 }
  // Reads the variable at each call, so giving it a new value is all it takes to change what the
  // service holds.
  const service = { getArticle: async () => ({ code: 200, message: '', data: stored }) } as unknown as ArticleService
  const shown: (() => void)[] = []
  // Each showing of a text hangs until its resolver is called, which lets the test act in the
  // middle of one.
  const sheet = new FakeSheet(() => new Promise((resolve) => shown.push(resolve)))
  const article = new OpenArticle(sheet, () => service, {} as Writer, new ArticleSaves())
  const end = startSaving(article, new Editor({ extensions: createEditorExtensions() }))
  const other = new BroadcastChannel('articles')
  const save = (content: string): void => {
    stored = { content, uploadTime: stored.uploadTime + 1 }
    other.postMessage({ fileId: FILE, storedAt: stored.uploadTime })
  }
  // Waits for exactly one showing to be pending, then ends it; two at once would fail here.
  const endShow = async (): Promise<void> => {
    await vi.waitFor(() => expect(shown).toHaveLength(1))
    shown.pop()!()
  }

  void article.open(FILE)
  await endShow()
  await vi.waitFor(() => expect(article.state.phase).toBe('open'))
  save('二')
  await vi.waitFor(() => expect(article.state.phase).toBe('loading'))
  // 二 is still being shown at this point, so this news comes in the middle of taking it. The first
  // endShow below ends 二, the second ends 三, which is shown only if the news was remembered.
  save('三')
  await new Promise((resolve) => setTimeout(resolve, 100)) // until it has heard of that
  await endShow()
  await endShow()
  await vi.waitFor(() => expect(sheet.read().content).toBe('三'))
  end()
  other.close()
})

test('who comes back to the window after a minute sees what another computer has stored', async () => {
  let stored = { content: '一', uploadTime: 1 }
  const getArticle = vi.fn(async () => ({ code: 200, message: '', data: stored }))
  const sheet = new FakeSheet()
  const service = { getArticle } as unknown as ArticleService
  const article = new OpenArticle(sheet, () => service, {} as Writer, new ArticleSaves())
  const end = startSaving(article, new Editor({ extensions: createEditorExtensions() }))
  await article.open(FILE)
  stored = { content: '二', uploadTime: 2 }
  window.dispatchEvent(new Event('focus'))
  // Coming back at once reads nothing: the one call is that of opening.
  expect(getArticle).toHaveBeenCalledOnce()
  // Without fake timers this moves the date alone; real timers go on, and waitFor needs them.
  vi.setSystemTime(Date.now() + 61_000)
  window.dispatchEvent(new Event('focus'))
  await vi.waitFor(() => expect(sheet.read().content).toBe('二'))
  vi.useRealTimers()
  end()
})

test('whoever closes the tab while a file is on its way into a saved text is asked', () => {
  const sheet = new FakeSheet()
  const article = new OpenArticle(sheet, () => ({}) as ArticleService, {} as Writer, new ArticleSaves())
  const end = startSaving(article, new Editor({ extensions: createEditorExtensions() }))
  // dispatchEvent returns false once a listener has called preventDefault, and that has an effect
  // only on a cancelable event.
  const isHeld = (): boolean => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }))
  expect(isHeld()).toBe(false)
  sheet.isUploading = true
  expect(isHeld()).toBe(true)
  end()
})

test('other tabs are told of what this one reads, and of what is stored after its document was left', async () => {
  let uploadTime = 1
  const sent: (() => void)[] = []
  const service = {
    getArticle: async () => ({ code: 200, message: '', data: { content: `${uploadTime}`, uploadTime } }),
    saveArticle: async () => {
      // The save stays under way until the test lets it go, so the document can be left in the
      // meantime.
      await new Promise<void>((resolve) => sent.push(resolve))
      return { code: 200, message: '', data: { uploadTime: 3 } }
    },
  } as unknown as ArticleService
  const other = new BroadcastChannel('articles')
  const news: unknown[] = []
  other.addEventListener('message', ({ data }) => news.push(data))
  const sheet = new FakeSheet()
  const article = new OpenArticle(sheet, () => service, {} as Writer)
  const end = startSaving(article, new Editor({ extensions: createEditorExtensions() }))

  await article.open(FILE)
  uploadTime = 2
  await article.readAgain()
  // splice empties the list, so the last expectation sees just what is told later.
  await vi.waitFor(() => expect(news.splice(0)).toEqual([{ fileId: FILE, storedAt: 2 }]))
  sheet.type('2, written on')
  await article.open('b'.repeat(24))
  article.leave()
  end()
  // The answer comes after the document was left and the listeners were removed; the news of time
  // 3 must go out all the same.
  sent.pop()!()
  await vi.waitFor(() => expect(news).toEqual([{ fileId: FILE, storedAt: 3 }]))
  other.close()
})
