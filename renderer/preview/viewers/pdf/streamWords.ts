import type { PDFPageProxy } from 'pdfjs-dist'

type TextContent = Awaited<ReturnType<PDFPageProxy['getTextContent']>>

/** For U+2E80 and those behind it, which Unicode doesn't resolve itself. */
const LETTERS = Array.from(
  '　厂乛乚乙亻冂𠘨刀刂卜㔾小小兀尣尢𡯂巳幺彑彐忄心扌攵　旡日月歺母民氵氺灬爫爫丬牛犭王𤴔目示礻𥫗糹纟罓罒㓁冗𦉫羊𦍌𦍋耂肀聿肉𦥑艹艹艹虎衤覀西见角𧢲讠贝𧾷车辶辶辶邑钅長镸长门𨸏阝雨青韦页风飞食𩙿飠饣𩠐马骨鬼鱼鸟卤麦黄黾斉齐歯齿竜龙龜亀龟',
)

/** Programs that print pages name some Chinese letters by the signs for their radicals, which look the same and are found by no search. */
const withLetters = (text: string): string =>
  text
    // Unicode gives this one the letter of other regions
    .replaceAll('\u2f3e', '户')
    .replaceAll(/[\u2f00-\u2fdf]/g, (radical) => radical.normalize('NFKC'))
    .replaceAll(/[\u2e81-\u2e99\u2e9b-\u2ef3]/g, (radical) => LETTERS[radical.charCodeAt(0) - 0x2e80]!)

/** The words of a page, piece by piece, as a reader would write them. */
export const streamWords = (page: PDFPageProxy): ReadableStream<TextContent> =>
  (page.streamTextContent() as ReadableStream<TextContent>).pipeThrough(
    new TransformStream<TextContent, TextContent>({
      transform(content, words) {
        for (const item of content.items) if ('str' in item) item.str = withLetters(item.str)
        words.enqueue(content)
      },
    }),
  )
