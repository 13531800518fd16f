/*
 * Supplies ready-made documents, each as a list of versions from the oldest to the newest, to a
 * question that contains one of the known words. The versions are written anew at each call and
 * dated back from the present moment. The manual is stored only in its newest wording; its earlier
 * versions are derived from that by putting older sentences back, step by step.
 */
import type { ArticleText, StoredVersion } from '../articles'
import hostileHtml from './hostile.html.txt'
import hostile from './hostile.txt'
import { writeLongDocument } from './long'
import manualHtml from './manual.html.txt'
import manual from './manual.txt'
import old from './old.txt'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

/** Documents to try, by the word in the question whose answer brings them. Oldest version first. */
const DOCUMENTS: Record<string, (now: number) => StoredVersion[]> = {
  写成文档: writeManual,
  写成样例对话: (now) => [{ title: '样例对话的文档', content: '左边的对话里有每一种消息。', at: now - DAY }],
  写成旧文档: (now) => [{ title: '只有 Markdown 的文档', content: old, at: now - DAY }],
  写成长文档: writeLongDocument,
  写成危险文档: (now) => {
    const title = '<img src=x onerror="window.hostile=21">危险的标题 ../../etc'
    const first = { title, content: hostile, at: now - DAY }
    // The first version has Markdown only, the second adds rich text to the same content, and the
    // third differs from the second by one paragraph at the end.
    const rich = { ...first, richContent: hostileHtml, at: now - 2 * MINUTE }
    const added = '<p onclick="window.hostile = 31" style="position: fixed; inset: 0">这一段是后来加的。</p>'
    return [first, rich, { ...rich, richContent: hostileHtml + added, at: now - MINUTE }]
  },
}

/** The versions of the document that a question asks for; their own addresses begin with `origin`. */
export function writeDocumentFor(question: string, origin: string): StoredVersion[] | undefined {
  // The first entry whose word occurs anywhere in the question wins, so the order of DOCUMENTS
  // matters if a question holds two. Without a match the result is undefined, and the caller makes
  // a document from the answer itself.
  const word = Object.keys(DOCUMENTS).find((name) => question.includes(name))
  return word
    ? DOCUMENTS[word]?.(Date.now()).map((version) => ({
        ...version,
        content: version.content.replaceAll('{origin}', origin),
        ...(version.richContent && { richContent: version.richContent.replaceAll('{origin}', origin) }),
      }))
    : undefined
}

/** Each version before the last, newest first, with what it said in place of today's words. */
const EARLIER: { ago: number; title?: string; changes: [now: string, then: string][]; isPlain?: boolean }[] = [
  { ago: 50 * MINUTE, changes: [['要做的事', '任务']] },
  {
    ago: DAY,
    changes: [
      ['四点半到茶亭签到，领马甲和水。', '四点到茶亭签到，领马甲。'],
      ['频道是', '今年的频道是'],
      ['不要一个人带孩子离开灯笼。', '带孩子离开灯笼时告诉组长。'],
    ],
  },
  { ago: DAY + 90 * MINUTE, changes: [['收到的灯按颜色放进三只箱子。', '收到的灯先放在茶亭。']], isPlain: true },
  { ago: 12 * DAY, changes: [['谢谢每一位留到最后的人。', '谢谢大家。']] },
]

function writeManual(now: number): StoredVersion[] {
  const title = '灯会志愿者手册'
  let text: ArticleText = { title, content: manual, richContent: manualHtml }
  const versions: StoredVersion[] = [{ ...text, at: now - 10 * MINUTE }]
  // Goes back in time: each pass starts from the text of the pass before, so the changes add up
  // and the version of 12 days ago contains all of them.
  for (const { ago, changes, isPlain } of EARLIER) {
    // The replacement is a function so that a "$" in the older words would stay as it is. Only the
    // first occurrence is changed.
    const before = (words = '') => changes.reduce((all, [today, then]) => all.replace(today, () => then), words)
    text = { title, content: before(text.content), richContent: before(text.richContent) }
    // A plain version loses its rich text only in the list; the variable keeps it, or the versions
    // before would have none either. Adding at the front keeps the oldest first.
    versions.unshift({ ...(isPlain ? { title, content: text.content } : text), at: now - ago })
  }
  const empty = { title: '', content: '', richContent: '<p></p>', at: now - 13 * DAY }
  const draft = '灯会要有一本手册，先把想到的写下来：集合、位置、走散的孩子。'
  return [
    { title: '手册草稿', content: draft, richContent: `<p>${draft}</p>`, at: now - 400 * DAY },
    empty,
    ...versions,
  ]
}
