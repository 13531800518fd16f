/*
 * Turns the parsed XML of a Word text into HTML elements, block by block. A paragraph's look is
 * merged from its style, its list and its own properties before its runs are written into it,
 * while notes and text boxes come back through the same builder with a surrounding of their own.
 * The work is done in generators, so that a caller can pause between steps. One builder keeps the
 * state of the whole document, namely running fields, note numbers and the last paragraph of each
 * surrounding, so texts have to be built in reading order.
 */
import { countIn } from '../office/counting'
import { buildFormula } from '../office/formula'
import { drawableBullet, drawableText } from '../office/symbols'
import { finish, type Steps } from '../office/Turn'
import { childrenOf, descend, findAll, type XmlNode } from '../office/xml'
import { buildDrawing, buildOldDrawing } from './drawings'
import {
  continued,
  create,
  dress,
  type Surrounding,
  type TabStop,
  tabStops,
  type TextBuilder,
  USUAL_STOP,
} from './elements'
import { Fields } from './Fields'
import { leadTo } from './links'
import { type ElementLook, hasAutomaticRoom, lettersLook, paragraphLook, sizeOf } from './looks'
import type { ListMark } from './Numbering'
import { attributeOf, isSet, type Properties, twips, withProperties } from './properties'
import { buildTable } from './tables'
import { readLines } from './webPages'
import css from './word.module.css'
import type { PageKind, WordFile } from './wordFile'

/** A run of letters on its way into a paragraph. */
interface Writing {
  around: Surrounding
  style: Properties
  /** The paragraph's element; a page break begins another one. */
  into: HTMLElement
  paragraph: HTMLElement[]
  link?: string
}

/** Makes elements of a document's texts. All that comes from the file is text in them, never markup. */
export class WordBuilder implements TextBuilder {
  /** For fields in headers and footers. */
  pageNumber = '1'
  private readonly fields = new Fields(() => this.pageNumber)
  /** The paragraph after which a text goes on. */
  private readonly last = new WeakMap<Surrounding, HTMLElement | undefined>()
  /**
   * Maps a note's id to the number shown for it. The order of insertion is the order of first
   * reference, and both the next number and the list of endnotes rest on it.
   */
  private readonly noteNumbers = { footnote: new Map<string, string>(), endnote: new Map<string, string>() }

  constructor(
    readonly word: WordFile,
    readonly signal: AbortSignal,
  ) {}

  /**
   * For callers that can't pause, such as note and the text boxes of drawings: all steps run at
   * once.
   */
  build(nodes: readonly XmlNode[], around: Surrounding): HTMLElement[] {
    return finish(this.buildInSteps(nodes, around))
  }

  /** Blocks of one text may come in several turns. */
  *buildInSteps(nodes: readonly XmlNode[], around: Surrounding): Steps<HTMLElement[]> {
    const blocks: HTMLElement[] = []
    // The key is the surrounding object itself, not what it holds. A caller that hands over a
    // section node by node has to pass the same object each time, or the room between paragraphs
    // of different calls stays unsettled.
    let before = this.last.get(around)
    for (const node of nodes) {
      if (node.name === 'p') {
        const made = yield* this.paragraph(node, around)
        // After page breaks a paragraph comes back as several elements: the first meets what
        // stands above, the last meets what follows.
        if (before) settleRoom(before, made[0]!)
        before = made.at(-1)
        blocks.push(...made)
      } else {
        before = undefined
        if (node.name === 'tbl') blocks.push(yield* buildTable(node, this, around))
        else if (node.name === 'sdt')
          blocks.push(...(yield* this.buildInSteps(descend(node, 'sdtContent')?.children ?? [], around)))
        else if (node.name === 'altChunk') blocks.push(...(yield* this.foreignText(node, around)))
        else if (/^(customXml|ins|moveTo)$/.test(node.name))
          blocks.push(...(yield* this.buildInSteps(node.children, around)))
      }
    }
    this.last.set(around, before)
    return blocks
  }

  /** The words of a web page inside of the document. */
  private *foreignText(node: XmlNode, around: Surrounding): Steps<HTMLElement[]> {
    const page = this.word.file.read(around.part.relations.get(node.attributes['r:id'] ?? '') ?? '')
    const lines = page ? yield* readLines(page) : []
    return yield* this.buildInSteps(lines.map(asParagraph), around)
  }

  private *paragraph(node: XmlNode, around: Surrounding): Steps<HTMLElement[]> {
    const { styles } = this.word
    const own = descend(node, 'pPr')
    const look = styles.look('paragraph', attributeOf(descend(own, 'pStyle')), around.look)
    let properties = withProperties(look.paragraph, own)
    // The list is looked up in the merged properties, because a style alone can put a paragraph
    // into one.
    const mark = this.markOf(properties)
    if (mark?.paragraph) {
      // what the paragraph says itself is stronger than its list, that is stronger than the style
      properties = withProperties(withProperties(look.paragraph, mark.paragraph), own)
    }
    const element = create('p', css.paragraph)
    // Letters of the paragraph's own mark. They decide the look of a paragraph without text and
    // that of the list mark.
    const markLetters = withProperties(look.letters, descend(own, 'rPr'))
    const isFilled = findAll(node, 't', 'drawing', 'pict', 'object', 'oMath', 'sym').length > 0
    // fields may write something of their own
    const hasText = isFilled || findAll(node, 'instrText').length > 0
    const { linePitch } = around.page
    const shape = paragraphLook(properties, hasText ? look.letters : markLetters, linePitch)
    // The shape comes last and wins. Background and border of the letters are cleared before it,
    // since they belong behind words and would otherwise fill the whole paragraph.
    dress(element, {
      ...lettersLook(hasText ? look.letters : markLetters, this.word),
      backgroundColor: undefined,
      border: undefined,
      ...shape,
    })
    // Vertical margins of neighbours collapse in CSS, whereas paddings add up, and settleRoom
    // takes room away from the paddings. With a background or a border the room has to stay a
    // margin, as padding would lie inside of what is painted.
    if (!shape.background && !shape.borderTop && !shape.borderBottom)
      dress(element, {
        paddingTop: shape.marginTop,
        paddingBottom: shape.marginBottom,
        marginTop: '0',
        marginBottom: '0',
      })
    const level = styles.headingLevel(attributeOf(descend(own, 'pStyle')), properties)
    if (level && hasText) {
      element.role = 'heading'
      element.ariaLevel = String(level)
    }
    if (isSet(properties.keepNext)) element.dataset.keep = ''
    if (isSet(properties.pageBreakBefore)) element.dataset.newPage = ''
    // Holds the style's id, because settleRoom drops the room just between two such paragraphs of
    // the same style.
    if (isSet(properties.contextualSpacing)) element.dataset.tight = attributeOf(descend(own, 'pStyle')) ?? ''
    if (hasAutomaticRoom(properties)) element.dataset.room = mark ? 'list' : 'text'
    if (isSet(properties.bidi)) element.dir = 'rtl'
    // Stops have to be registered in tabStops before the runs are written: writeRun looks there to
    // decide whether a tab becomes an element of its own or stays a plain character.
    const stops = readTabStops(properties)
    // the browser knows the usual ones, as long as they are counted from the paragraph's own edge
    if (stops.length === 0 && !Number.parseFloat(element.style.marginLeft || '0'))
      element.style.tabSize = `${USUAL_STOP}px`
    else if (findAll(node, 'tab', 'ptab').length > 0 || findAll(node, 't').some(({ text }) => text.includes('\t')))
      tabStops.set(element, stops)
    if (mark) this.writeMark(element, mark, withProperties(markLetters, mark.letters), shape)

    const paragraph = [element]
    // The array grows while writing: a page break adds the element in which the text goes on, and
    // the first one stays in front.
    yield* this.write(node.children, { around, style: look.letters, into: element, paragraph })
    // Whether a paragraph with nothing but fields is empty shows after writing, since a field may
    // have no value. An empty one gets a blank of no width, as an element without any character
    // has no line and no height.
    const isEmpty = !hasText || (!isFilled && !element.textContent)
    if (isEmpty && !element.textContent) element.append('\u200b')
    // a break at the end moves what follows, not an empty line
    const last = paragraph.at(-1)!
    if (paragraph.length > 1 && !last.hasChildNodes()) last.hidden = true
    const endsPage = paragraph.length > 1 || descend(own, 'sectPr') !== undefined
    if (endsPage && isEmpty) element.dataset.endsPage = ''
    return paragraph
  }

  private markOf(properties: Properties): ListMark | undefined {
    // A numId of 0 takes a paragraph out of the list that its style names, so it gets no mark.
    const id = attributeOf(descend(properties.numPr, 'numId'))
    const depth = Number(attributeOf(descend(properties.numPr, 'ilvl'))) || 0
    return id && id !== '0' ? this.word.numbering.next(id, depth) : undefined
  }

  private writeMark(into: HTMLElement, mark: ListMark, letters: Properties, shape: ElementLook): void {
    const { text, follow, endsBefore } = mark
    if (!text) return
    const element = create('span', css.mark, text + { tab: '\t', space: ' ', nothing: '' }[follow])
    dress(element, lettersLook({ ...letters, rFonts: undefined }, this.word))
    // A hanging paragraph has a negative first line: a textIndent of -24px gives 24 here. An
    // indented first line gives a negative number and fails the tests below.
    const hanging = -Number.parseFloat(shape.textIndent ?? '0')
    // In the other case the mark's tab reaches as far as the line hangs, 24px in the example, so
    // that the words begin below each other. Where nothing hangs, twice the letter size takes its
    // place.
    if (endsBefore && follow === 'tab' && hanging > 0) {
      // however long it is, the words begin at the same place
      element.classList.add(css.before!)
      element.style.marginInlineEnd = `${hanging}px`
    } else element.style.tabSize = `${hanging > 0 ? hanging : sizeOf(letters) * 2}px`
    into.append(element)
  }

  /**
   * Nodes that no branch names are left out with all that is in them. That is how deleted text and
   * text that was moved away stay hidden: del and moveFrom aren't among the names.
   */
  private *write(nodes: readonly XmlNode[], writing: Writing): Steps<void> {
    for (const node of nodes) {
      if (node.name === 'r') yield* this.writeRun(node, writing)
      else if (/^(ins|moveTo|smartTag|customXml|dir|bdo)$/.test(node.name)) yield* this.write(node.children, writing)
      else if (node.name === 'sdt') yield* this.write(descend(node, 'sdtContent')?.children ?? [], writing)
      else if (node.name === 'hyperlink') {
        const anchor = attributeOf(node, 'anchor')
        // A target from the relations wins over a place in the document. An anchor "chapter"
        // becomes "#chapter", with the same name that bookmarkStart leaves in the bookmark data.
        const link = writing.around.part.links.get(node.attributes['r:id'] ?? '') ?? (anchor && `#${anchor}`)
        yield* this.write(node.children, { ...writing, link })
      } else if (node.name === 'fldSimple') {
        // A value that can be worked out replaces the result stored in the file, which is written
        // when there is none.
        const value = this.fields.valueOf(attributeOf(node, 'instr') ?? '')
        if (value) writing.into.append(value)
        else yield* this.write(node.children, writing)
      } else if (node.name === 'bookmarkStart') {
        const place = create('span')
        place.dataset.bookmark = attributeOf(node, 'name') ?? ''
        writing.into.append(place)
      } else if (node.name === 'oMath') writing.into.append(buildFormula(node))
      else if (node.name === 'oMathPara')
        for (const formula of childrenOf(node, 'oMath')) writing.into.append(buildFormula(formula, true))
    }
  }

  private *writeRun(run: XmlNode, writing: Writing): Steps<void> {
    const { around } = writing
    const own = descend(run, 'rPr')
    // Later properties win: the paragraph's letters, then the run's character style, then what the
    // run says itself.
    const letters = withProperties(this.word.styles.addLetters(writing.style, attributeOf(descend(own, 'rStyle'))), own)
    if (isSet(letters.vanish)) return
    const link = this.fields.link ?? writing.link
    let element: HTMLElement | undefined
    // Makes the run's element when the first content needs it. A run with nothing but field marks
    // leaves no empty element, and after a page break the next content gets a new one in the new
    // paragraph.
    const place = (): HTMLElement => {
      if (element) return element
      element = create(link ? 'a' : 'span')
      const look = lettersLook(letters, this.word)
      // Compared with the paragraph's letters: if those have 16px, the limit is 17.6px, so 17px
      // keep the usual line and 20px get the higher one.
      const size = sizeOf(letters)
      // larger letters need higher lines, unless those have a height of their own
      if (size > sizeOf(writing.style) * 1.1 && !/exact/.test(writing.into.dataset.rule ?? '')) look.lineHeight = '1.25'
      dress(element, look)
      if (link) leadTo(element as HTMLAnchorElement, link)
      writing.into.append(element)
      return element
    }
    const tab = (): HTMLElement | string => (tabStops.has(writing.into) ? create('span', css.tab, '\t') : '\t')
    for (const node of run.children) {
      yield
      // Field marks are followed even while output is hidden, or the end of the hidden stretch
      // would go unnoticed. The check of isHidden has to come after them.
      if (node.name === 'fldChar' || node.name === 'instrText') {
        const value = this.fields.follow(node)
        if (value) place().append(value)
        continue
      }
      if (this.fields.isHidden) continue
      switch (node.name) {
        case 't':
          // The group in the pattern keeps the tabs in the result: "a\tb" gives three parts, and
          // the middle one is written like a tab node.
          for (const part of node.text.split(/(\t)/)) {
            yield
            place().append(part === '\t' ? tab() : drawableText(part, attributeOf(letters.rFonts, 'ascii')))
          }
          break
        case 'tab':
        case 'ptab':
          place().append(tab())
          break
        case 'noBreakHyphen':
          place().append('\u2011')
          break
        case 'softHyphen':
          place().append('\u00ad')
          break
        case 'cr':
        case 'br':
          if (attributeOf(node, 'type') === 'page') {
            // The writing itself is changed, so later runs that share it go on in the new
            // paragraph. Forgetting the element makes place start again there.
            writing.into = continued(writing.into)
            writing.into.dataset.newPage = ''
            writing.paragraph.push(writing.into)
            element = undefined
          } else place().append(create('br'))
          break
        case 'sym': {
          // The code is hexadecimal: "00B7" gives 0xB7, the middle dot. A missing code, one that
          // isn't a number and zero give the usual bullet.
          const sign = String.fromCodePoint(Number.parseInt(attributeOf(node, 'char') ?? '2022', 16) || 0x2022)
          place().append(drawableBullet(sign, attributeOf(node, 'font')))
          break
        }
        case 'footnoteReference':
        case 'endnoteReference':
          // Letters that set their vertical place themselves get no sup, which would raise the
          // number twice.
          place().append(
            this.noteSign(
              node.name === 'footnoteReference' ? 'footnote' : 'endnote',
              attributeOf(node, 'id') ?? '',
              letters.vertAlign !== undefined,
            ),
          )
          break
        case 'ruby': {
          const ruby = create('ruby')
          const textOf = (name: string): string =>
            findAll(descend(node, name), 't')
              .map(({ text }) => text)
              .join('')
          ruby.append(textOf('rubyBase'), create('rt', '', textOf('rt')))
          place().append(ruby)
          break
        }
        default: {
          // Nodes that aren't drawings, such as the run's properties, give undefined and so don't
          // make place leave an empty element.
          const drawing = yield* this.drawing(node, around)
          if (drawing) place().append(drawing)
        }
      }
    }
  }

  private *drawing(node: XmlNode, around: Surrounding): Steps<HTMLElement | undefined> {
    if (node.name === 'drawing') return yield* buildDrawing(node, this, around)
    if (node.name === 'pict' || node.name === 'object') return buildOldDrawing(node, this, around)
    if (node.name !== 'AlternateContent') return undefined
    // What the newer choice holds comes first, the fallback after it. The first node that gives a
    // drawing ends the search, so the same picture isn't shown twice.
    const choices = [descend(node, 'Choice'), descend(node, 'Fallback')].flatMap((one) => one?.children ?? [])
    for (const choice of choices) {
      const drawing = yield* this.drawing(choice, around)
      if (drawing) return drawing
    }
    return undefined
  }

  private noteSign(kind: 'footnote' | 'endnote', id: string, isRaised: boolean): HTMLElement {
    const numbers = this.noteNumbers[kind]
    // A second reference to the same note repeats its number. The third different footnote gets 3,
    // the third different endnote iii.
    const number = numbers.get(id) ?? countIn(kind === 'endnote' ? 'lowerRoman' : 'decimal', numbers.size + 1)
    numbers.set(id, number)
    const sign = create(isRaised ? 'span' : 'sup', '', number)
    sign.dataset[kind] = id
    return sign
  }

  /** The text of a note, with its number. */
  note(kind: 'footnote' | 'endnote', id: string, page: PageKind): HTMLElement {
    const { part, byId } = this.word.notes[kind]
    const element = create('div', css.note)
    element.dataset.note = '' // for whoever copies the text
    // The surrounding is a new object, so a note's first paragraph isn't taken for the neighbour
    // of another text's last one.
    const blocks = part ? this.build(byId.get(id)?.children ?? [], { part, page, isInside: true }) : []
    // The number was given by noteSign, so the reference has to be built before its note.
    blocks[0]?.prepend(create('sup', '', this.noteNumbers[kind].get(id)), ' ')
    element.append(...blocks)
    return element
  }

  /**
   * Complete once the whole text is built, as references add the ids.
   */
  get endnotes(): string[] {
    return [...this.noteNumbers.endnote.keys()]
  }
}

const made = (name: string, text: string, ...children: XmlNode[]): XmlNode => ({ name, attributes: {}, text, children })
/**
 * Plain lines take the shape of parsed XML, so they pass through the same steps as the document's
 * own paragraphs.
 */
const asParagraph = (text: string): XmlNode => made('p', '', made('r', '', made('t', text)))

/** Some paragraphs want less room between them than both have alone. */
function settleRoom(above: HTMLElement, below: HTMLElement): void {
  const [{ tight, room }, next] = [above.dataset, below.dataset]
  const isList = room === 'list' && next.room === 'list'
  // Two paragraphs that both lack the mark must not count as having the same style, hence the test
  // for undefined.
  const isTight = isList || (tight !== undefined && tight === next.tight)
  if (isTight) above.style.paddingBottom = '0'
  // Where both have automatic room, the lower one gives up its own: 14px below and 14px above make
  // 14px, not 28px. Tight neighbours lose both.
  if (isTight || (room && next.room)) below.style.paddingTop = '0'
}

/**
 * Stops come out ordered by place, without the cleared ones. A paragraph that hangs at 48px and
 * has a stop at 96px gives 48 and 96.
 */
const readTabStops = ({ tabs, ind }: Properties): TabStop[] =>
  [
    ...childrenOf(tabs, 'tab')
      .filter((tab) => attributeOf(tab) !== 'clear')
      .map((tab) => ({
        at: twips(tab, 'pos') ?? 0,
        kind: attributeOf(tab) ?? 'left',
        leader: attributeOf(tab, 'leader') ?? 'none',
      })),
    // the text of a hanging paragraph is a place to stop, too
    ...(attributeOf(ind, 'hanging') ? [{ at: twips(ind, 'left', 'start') ?? 0, kind: 'left', leader: 'none' }] : []),
  ].toSorted((one, other) => one.at - other.at)
