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
  const service = { getArticle: async () => ({ code: 200, message: '', data: stored }) } as unknown as ArticleService
  const shown: (() => void)[] = []
  const sheet = new FakeSheet(() => new Promise((resolve) => shown.push(resolve)))
  const article = new OpenArticle(sheet, () => service, {} as Writer, new ArticleSaves())
  const end = startSaving(article, new Editor({ extensions: createEditorExtensions() }))
  const other = new BroadcastChannel('articles')
  const save = (content: string): void => {
    stored = { content, uploadTime: stored.uploadTime + 1 }
    other.postMessage({ saved: FILE })
  }
  const endShow = async (): Promise<void> => {
    await vi.waitFor(() => expect(shown).toHaveLength(1))
    shown.pop()!()
  }

  void article.open(FILE)
  await endShow()
  await vi.waitFor(() => expect(article.state.phase).toBe('open'))
  save('二')
  await vi.waitFor(() => expect(article.state.phase).toBe('loading'))
  save('三')
  await new Promise((resolve) => setTimeout(resolve, 100)) // until it has heard of that
  await endShow()
  await endShow()
  await vi.waitFor(() => expect(sheet.read().content).toBe('三'))
  end()
  other.close()
})
