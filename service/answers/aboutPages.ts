import type { AnswerStep } from './steps'
import { readWebPage, type WebPage } from './webPage'

const SUMMARY = /^分析这个网页的主要内容：(\S+?)(?:，并根据网页分析的内容回答问题：([^]*))?$/
const MOST_SECTIONS = 8
const MOST_SENTENCES = 3

/** The summary of a page that the side panel asks for; nothing for other questions. */
export async function summarisePage(question: string): Promise<AnswerStep[] | undefined> {
  const [, url, wish] = SUMMARY.exec(question) ?? []
  if (!url) return undefined
  const page = await readWebPage(url)
  if (!page) return [{ kind: 'text', text: '没能读到这个网页的内容。请确认网页可以正常打开，再试一次。' }]
  const text = wish ? `${answerFrom(page, wish)}\n\n${summaryOf(page)}` : summaryOf(page)
  return [
    { kind: 'tool', name: 'web_fetch', seconds: 0.6, input: { url }, result: { title: page.title } },
    { kind: 'text', text },
  ]
}

/** A page as an outline: its title, its headings, what is said under them. */
export async function outlinePage(url: string): Promise<AnswerStep[]> {
  const page = await readWebPage(url)
  if (!page) return [{ kind: 'failure', reason: 'unreadable', message: '没能读到这个网页的内容，无法生成脑图。' }]
  const branches = page.sections.slice(0, MOST_SECTIONS).map(({ heading, sentences }) => {
    const leaves = sentences.slice(0, MOST_SENTENCES).map((sentence) => `- ${shorten(sentence)}`)
    return [`## ${heading || '概述'}`, ...leaves].join('\n')
  })
  return [{ kind: 'text', text: [`# ${page.title}`, ...branches].join('\n') }]
}

function summaryOf({ title, sections }: WebPage): string {
  const points = sections
    .slice(0, MOST_SECTIONS)
    .map(({ heading, sentences: [first = ''] }) =>
      heading ? `- **${heading}**${first && `：${first}`}` : `- ${first}`,
    )
  return `这个网页是《${title}》，主要内容有：\n\n${points.join('\n')}`
}

/** The sentence that shares most characters with the question. */
function answerFrom({ sections }: WebPage, wish: string): string {
  const asked = new Set(wish.replace(/[\s，。？?！!的是了吗呢有什么怎]/g, ''))
  const likeness = (sentence: string) => [...new Set(sentence)].filter((character) => asked.has(character)).length
  const [best] = sections.flatMap(({ sentences }) => sentences).toSorted((a, b) => likeness(b) - likeness(a))
  return best && likeness(best) > 1 ? `关于您的问题，网页里写道：\n\n> ${best}` : '网页里没有直接回答您的问题。'
}

/** Up to the first comma behind the beginning. */
function shorten(sentence: string): string {
  const [beginning = ''] = /^.{6,}?(?=[，；：。！？,;!?]|\.\s|$)/.exec(sentence) ?? [sentence]
  return beginning.length > 40 ? `${beginning.slice(0, 40)}…` : beginning
}
