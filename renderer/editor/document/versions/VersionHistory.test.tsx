/*
 * Tests VersionHistory against a service whose version texts arrive only when a test sends them,
 * so answers can come late, out of order or as errors. Each test loads the list, waits for the
 * current version to be selected, and then answers for single versions with tell().
 */
import { getSchema } from '@tiptap/core'
import { expect, test } from 'vitest'
import type { ArticleRecord, VersionItem, VersionService } from '../../records'
import { createEditorExtensions } from '../extensions'
import { VersionHistory } from './VersionHistory'

const schema = getSchema(createEditorExtensions())

/**
 * Newest first, as the history expects: the version before an item is the next one in the list,
 * and versions[2] is version 1, which has none.
 */
const versions: VersionItem[] = [3, 2, 1].map((version) => ({
  version,
  isCurrent: version === 3,
  uploadTime: 0,
  title: `版本 ${version}`,
}))
const answer = <Data,>(data: Data) => ({ code: 200, message: '', data })

/** A service that answers for a version when it is told to. */
function open() {
  // Holds, by version number, the function that settles its request.
  const waiting = new Map<number, (record: Partial<ArticleRecord> | Error) => void>()
  const service: VersionService = {
    getVersionHistory: async () => answer({ versions }),
    getArticleByVersion: (_fileId, version) =>
      new Promise((resolve, reject) =>
        waiting.set(version, (record) => (record instanceof Error ? reject(record) : resolve(answer(record)))),
      ),
  }
  const history = new VersionHistory('0123456789abcdef01234567', service, schema)
  const shown = () => history.store.getState().text?.textContent
  return {
    history,
    shown,
    // Does nothing for a version not yet asked for. Waiting until version 3 is selected is enough,
    // because select() requests it and version 2 in the same synchronous run.
    tell: (version: number, record: Partial<ArticleRecord> | Error) => waiting.get(version)?.(record),
  }
}

test('a late answer takes the place of nothing that was selected since', async () => {
  const { history, shown, tell } = open()
  void history.load()
  await expect.poll(() => history.store.getState().selected?.version).toBe(3)
  // Version 3 is still waiting for its texts when the selection moves on. Version 1 has no
  // predecessor, so its own answer is all it needs.
  void history.select(versions[2]!)
  tell(1, { richContent: '<p>第一版</p>' })
  await expect.poll(shown).toBe('第一版')
  tell(3, { richContent: '<p>第三版</p>' })
  tell(2, { richContent: '<p>第二版</p>' })
  // Gives the late answers time to pass through select(), which could otherwise overwrite the text
  // after the check.
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect([shown(), history.store.getState().record?.richContent]).toEqual(['第一版', '<p>第一版</p>'])
})

test('without the version before it one is shown unmarked; without itself it says why', async () => {
  const { history, shown, tell } = open()
  void history.load()
  await expect.poll(() => history.store.getState().selected?.version).toBe(3)
  // A failed predecessor is caught and counts as missing, so version 3 is shown without a
  // comparison.
  tell(2, new Error('network'))
  tell(3, { content: '# 标题\n\n正文' })
  await expect.poll(shown).toMatch(/标题\s*正文/)
  expect(history.store.getState().text?.querySelector('[data-diff-type]')).toBeNull()
  void history.select(versions[2]!)
  // Here the selected version itself fails. A plain Error isn't a refusal by the service, so the
  // general text appears instead of 'network'.
  tell(1, new Error('network'))
  await expect.poll(() => history.store.getState()).toMatchObject({ phase: 'failed', error: '未知错误' })
})

test('only what was changed is marked in a text that somebody else has written', async () => {
  const { history, tell } = open()
  void history.load()
  await expect.poll(() => history.store.getState().selected?.version).toBe(3)
  // Bare paragraphs, line breaks between the blocks and a list item without a paragraph: the same
  // content as version 3, written differently.
  tell(2, { richContent: '<p>一</p>\n<ul><li>二</li></ul>\n<p><a href="https://a.example">三</a></p>' })
  const link = '<a target="_blank" rel="noopener noreferrer nofollow" href="https://a.example">三</a>'
  const item = '<li><p class="custom-paragraph">二</p></li>'
  // Beside the different markup, the only new text is 四 in the first paragraph, so it must be the
  // one mark.
  tell(3, {
    richContent: `<p class="custom-paragraph">一四</p><ul>${item}</ul><p class="custom-paragraph">${link}</p>`,
  })
  const marks = () => [...(history.store.getState().text?.querySelectorAll('[data-diff-type]') ?? [])]
  await expect.poll(() => marks().map(({ textContent }) => textContent)).toEqual(['四'])
})
