import type { Model } from '@ironcalc/wasm'
import { formatNumber } from '../office/formatNumber'
import { readResult, type Result } from './readResult'
import { quoteWords } from './writeFormula'

/** Columns of the sheet that is added for them, with a row for each. */
const [VALUE, FORMAT, RESULT] = [1, 2, 3]
/** Some depend on others. */
const MOST_ROUNDS = 20

interface FormattedText {
  /** Undefined where it is worked out, too. */
  format: string | undefined
  /** In the words of the engine. */
  formula: string
  /** What stands there now. */
  input: string
}

/** What `TEXT` writes: the engine knows few formats, and rounds in another way. Where it is wrong, our text takes the place of its own. */
export class FormattedTexts {
  private readonly texts: FormattedText[] = []
  private readonly sheet: number
  private readonly name: string

  constructor(private readonly engine: Model) {
    engine.newSheet()
    const sheets = engine.getWorksheetsProperties()
    this.sheet = sheets.length - 1
    this.name = sheets[this.sheet]!.name
  }

  /** Whether the engine has such a function: it writes those in large letters. */
  knows(name: string): boolean {
    const formula = `=${name.toLowerCase()}()`
    this.engine.setUserInput(this.sheet, 1, RESULT + 1, formula)
    const known = this.engine.getCellContent(this.sheet, 1, RESULT + 1)
    this.engine.setUserInput(this.sheet, 1, RESULT + 1, '')
    return known !== formula
  }

  /** @returns the cell in which it will stand */
  add(value: string, format: string): string {
    const row = this.texts.length + 1
    const isGiven = /^(?:"[^"]*")+$/.test(format)
    const formula = `=TEXT(A${row},${isGiven ? quoteWords(format) : `B${row}`})`
    this.engine.setUserInput(this.sheet, row, VALUE, `=${value}`)
    if (!isGiven) this.engine.setUserInput(this.sheet, row, FORMAT, `=${format}`)
    this.engine.setUserInput(this.sheet, row, RESULT, formula)
    this.texts.push({
      format: isGiven ? format.slice(1, -1).replaceAll('""', '"') : undefined,
      formula,
      input: formula,
    })
    return `${this.name}!C${row}`
  }

  evaluate(): void {
    for (let round = 0; round <= MOST_ROUNDS; round++) {
      this.engine.resumeEvaluation()
      this.engine.evaluate()
      this.engine.pauseEvaluation()
      const wrong = this.texts.flatMap((text, index) => {
        const input = this.inputFor(text, index + 1)
        return input === text.input ? [] : [{ text, index, input }]
      })
      if (wrong.length === 0) return
      for (const { text, index, input } of wrong) {
        text.input = round < MOST_ROUNDS ? input : '=UNKNOWN()'
        this.engine.setUserInput(this.sheet, index + 1, RESULT, text.input)
      }
    }
  }

  private inputFor({ format, formula, input }: FormattedText, row: number): string {
    const read = (column: number): Result | undefined => readResult(this.engine, this.sheet, row, column)
    const { t, v } = read(VALUE) ?? {}
    const known = format ?? read(FORMAT)?.v
    // errors go on as they are
    if ((t !== 'n' && t !== 's') || known === undefined) return formula
    const text = String(v).trim()
    const isNumber = t === 'n' || (text !== '' && Number.isFinite(Number(text)))
    // offices read days and the like out of texts
    if (!isNumber && /^\d/.test(text)) return '=UNKNOWN()'
    const right = formatNumber(String(known), isNumber ? Number(text) : String(v))
    return input === formula && read(RESULT)?.v === right ? formula : `'${right}`
  }
}
