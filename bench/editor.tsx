/** The writing editor with documents of two lengths, without a service. */
import type { Editor } from '@tiptap/core'
import { createRoot } from 'react-dom/client'
import { articleOf } from '../renderer/editor/document/articleOf'
import { EditorPage } from '../renderer/editor/document/EditorPage'
import { markdownToHtml } from '../renderer/editor/document/formats'
import { contextOf } from '../renderer/editor/document/instanceContext'
import { computeHtmlDiff } from '../renderer/editor/document/versions/computeHtmlDiff'
import type { ArticleService } from '../renderer/editor/records'
import '../renderer/shell/theme/tokens.css'
import '../renderer/shell/theme/page.css'
import { writeLongDocument } from '../service/vedrix/documents/long'
import { pieces } from './answer'

const SENTENCE =
  '灯会的志愿者要在傍晚以前到齐，先领马甲，再领对讲机，**两样都要签字**，然后去自己的位置上等第一批游客。'

/** Headings, paragraphs, lists, now and then a table. */
function write(length: number): string {
  let text = ''
  for (let n = 1; text.length < length; n++) {
    text += `${n % 8 === 1 ? `## 第 ${n} 节\n\n` : ''}${n}. ${SENTENCE}${SENTENCE}\n\n`
    if (n % 5 === 0) text += `- 第一组有 ${n} 人\n- 第二组有 ${n + 1} 人\n  - 其中两人在桥上\n\n`
    if (n % 40 === 0) text += `| 位置 | 人数 |\n| --- | --- |\n| 桥南 | ${n} |\n| 桥北 | ${n + 2} |\n\n`
    text += `${SENTENCE}${n}\n\n`
  }
  return text.slice(0, length)
}

const texts = { short: write(1000), long: write(100_000) }
const files = Object.fromEntries(
  Object.entries(texts).map(([name, content]) => [
    name,
    { title: name, content, richContent: markdownToHtml(content).replaceAll('<p>', '<p class="custom-paragraph">') },
  ]),
)
const service: ArticleService = {
  getArticle: async ({ fileId }) => ({ code: 200, message: '', data: files[fileId] }),
  saveArticle: async () => ({ code: 200, message: '', data: { uploadTime: Date.now() } }),
  uploadArticleToOss: async () => ({ code: 200, message: '' }),
}

let editor!: Editor
function take(created: Editor): void {
  editor = created
  contextOf(editor).set({ services: { apiFactory: { getArticleService: () => service } } as never })
}
createRoot(document.querySelector('#page')!).render(<EditorPage onEditorCreate={take} />)

const frame = (): Promise<number> => new Promise((resolve) => requestAnimationFrame(resolve))
/** For callbacks of a frame: until that frame is on the screen. */
const painted = (): Promise<unknown> =>
  new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = resolve
    port2.postMessage(null)
  })
/** Until what was changed is on the screen. */
async function drawn(): Promise<void> {
  await frame()
  await painted()
}
/** People press keys at any moment between two frames; after a fixed pause all would fall on the same one. */
const anyMoment = (): Promise<void> => pause(100 + Math.random() * 17)
const pause = (time: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, time))

/** Lengths of all frames until something is over. */
async function framesDuring(work: Promise<unknown>): Promise<number[]> {
  const lengths: number[] = []
  let isOver = false
  void work.finally(() => (isOver = true))
  for (let last = await frame(); !isOver;) {
    const now = await frame()
    lengths.push(now - last)
    last = now
  }
  return lengths
}

async function pressKey(): Promise<number> {
  await anyMoment()
  const start = performance.now()
  document.execCommand('insertText', false, '字')
  await drawn()
  return performance.now() - start
}

const bench = {
  /** Milliseconds until the first text stands there. */
  async open(name: keyof typeof texts): Promise<number> {
    await articleOf(editor).open('')
    await anyMoment()
    const start = performance.now()
    const opened = articleOf(editor).open(name)
    while (editor.isEmpty) await frame()
    await painted()
    const time = performance.now() - start
    await opened
    return time
  },
  /** Milliseconds until a key in the middle is drawn. */
  async type(): Promise<number> {
    const middle = Math.floor(editor.state.doc.content.size / 2)
    editor.chain().focus(middle).scrollIntoView().run()
    return pressKey()
  },
  /** From now on the page has the open text in a bare field of the browser's, and no editor. */
  leaveToBrowser(): void {
    const field = editor.view.dom.cloneNode(true) as HTMLElement
    editor.view.dom.replaceWith(field)
    const middle = field.children[field.children.length >> 1]!
    middle.scrollIntoView()
    field.focus({ preventScroll: true })
    getSelection()!.collapse(document.createTreeWalker(middle, NodeFilter.SHOW_TEXT).nextNode(), 1)
  },
  pressKey,
  /** All that a person does with a long document. */
  async use(): Promise<number[]> {
    const work = async (): Promise<void> => {
      await articleOf(editor).open('long')
      for (let n = 0; n < 20; n++) {
        await bench.type()
        if (n % 5 === 0) await articleOf(editor).keepQuietly()
      }
    }
    return framesDuring(work())
  },
  async stream(time: number): Promise<number[]> {
    const parts = pieces(texts.long, 2000)
    const write = async (): Promise<void> => {
      const start = performance.now()
      for (let count = 0; count < parts.length;) {
        const due = Math.min(parts.length, Math.ceil(((performance.now() - start) / time) * parts.length))
        if (due > count) articleOf(editor).streamText(parts.slice(0, (count = due)).join(''))
        await pause(5)
      }
      await articleOf(editor).endStream(texts.long, 'long')
    }
    return framesDuring(write())
  },
  /** Milliseconds until it is known what a long version has changed: one word, or every paragraph. */
  compareVersions(change: 'word' | 'all'): number {
    const [before = '', after = ''] = writeLongDocument(0).map(({ richContent }) => richContent)
    const start = performance.now()
    computeHtmlDiff(before, change === 'all' ? after : before.replace('明天', '后天'))
    return performance.now() - start
  },
  save: () => articleOf(editor).save(),
  html: (): string => editor.getHTML(),
}
Object.assign(window, { bench })
