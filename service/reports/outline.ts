/*
 * Reads the outline of a research report from a marked text when the module loads, and can stretch
 * it to a wanted number of chapters. Each chapter with queries gets invented pages, whose ids run
 * on through the whole report. The marks in the chapter texts refer to those ids, so a copied
 * chapter needs its marks shifted along with its pages.
 */
import market from './market.txt'

interface Page {
  id: number
  title: string
  summary: string
  url: string
}

interface Chapter {
  title: string
  /** What is thought before searching. */
  study: string
  queries: string[]
  pages: Page[]
  text: string
}

export interface Research {
  title: string
  /** What is asked back before the work begins. */
  confirm: string
  thinking: string
  chapters: Chapter[]
}

/**
 * Must equal the number of places, since findPages makes one page for each: chapter 0 has ids 1 to
 * 10, chapter 2 has 21 to 30.
 */
const PAGES_PER_CHAPTER = 10
const PLACES = ['海城', '东湖', '西城', '南山', '临江', '石桥', '白鹭', '云栖', '新港', '古塔']
const KINDS = ['的计数记录', '摊主访谈', '的改造前后', '居民来信', '季度小结']

/** Ten invented pages about a query, numbered through the whole report. */
const findPages = (chapter: number, queries: string[]): Page[] =>
  PLACES.map((place, index) => {
    const id = chapter * PAGES_PER_CHAPTER + index + 1
    // The queries take turns: with three of them, the fourth page uses the first again. Without
    // any, the topic is empty.
    const topic = queries[index % queries.length]?.replaceAll(' ', '') ?? ''
    return {
      id,
      title: `${place}${topic}${KINDS[(chapter + index) % KINDS.length]}`,
      summary: `关于“${topic}”的一份短记录，写于${place}，附有表格和照片。`,
      url: `https://city.example/pages/${id}`,
    }
  })

function readResearch(source: string): Research {
  // What stands before the first marker is the heading. The first line of each later part holds
  // its kind and, for a chapter, the title.
  const [heading = '', ...parts] = source.split(/^=== /m)
  const research: Research = { title: heading.replace('# ', '').trim(), confirm: '', thinking: '', chapters: [] }
  for (const part of parts) {
    const end = part.indexOf('\n')
    const [kind, ...words] = part.slice(0, end).split(' ')
    const text = part.slice(end + 1).trim()
    // Study, queries and text belong to the chapter opened last; before the first chapter they are
    // ignored.
    const chapter = research.chapters.at(-1)
    if (kind === 'confirm' || kind === 'thinking') research[kind] = text
    else if (kind === 'chapter')
      research.chapters.push({ title: words.join(' '), study: '', queries: [], pages: [], text: '' })
    else if (chapter && (kind === 'study' || kind === 'text')) chapter[kind] = text
    else if (chapter && kind === 'queries') {
      chapter.queries = text.split('；')
      chapter.pages = findPages(research.chapters.length - 1, chapter.queries)
    }
  }
  return research
}

export const marketResearch = readResearch(market)

/** As many chapters as asked for, each with ten pages of its own: what pages are measured with. */
export function longResearch(count: number): Research {
  const { chapters } = marketResearch
  const many = Array.from({ length: count }, (_, index): Chapter => {
    const model = chapters[index % chapters.length] ?? { title: '', study: '', queries: [], pages: [], text: '' }
    const first = (index % chapters.length) * PAGES_PER_CHAPTER
    // Moves the marks to the new place. If the model were the third chapter, first would be 20,
    // and at index 7 its mark 23 would become 73.
    const text = model.text.replace(
      /\[\^(\d+)\]/g,
      (_mark, id) => `[^${Number(id) - first + index * PAGES_PER_CHAPTER}]`,
    )
    // Swaps a numeral of one character for the new number: “三、现状” at index 7 becomes “8. 现状”.
    const title = `${index + 1}. ${model.title.replace(/^.、/, '')}`
    // The copies share the model's queries array, so it must not be changed in place.
    return { ...model, title, text, pages: findPages(index, model.queries) }
  })
  return { ...marketResearch, title: `${count} 章的长报告`, chapters: many }
}
