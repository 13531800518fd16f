import { isWebAddress } from '../../../shell/openLink'
import { childrenOf, descend, type XmlNode } from '../office/xml'
import { create } from './elements'
import { buildEquation } from './equations'
import { attributeOf, isSet } from './properties'

interface Field {
  code: string
  /** What a form keeps in place of a result: a tick, or which entry was chosen. */
  answer?: XmlNode
  isResult: boolean
  isReplaced: boolean
  link?: string
}

const EQUATION = /^\s*eq(?![a-z])([^]*)/i

const isHiding = ({ isResult, isReplaced }: Field): boolean => !isResult || isReplaced

/** Fields are written as a code, a sign between, and their last result. Those without one have only the code. */
export class Fields {
  private readonly open: Field[] = []

  constructor(private readonly pageNumber: () => string) {}

  /** Undefined: what the file holds as the field's last result is right. */
  valueOf(code: string, answer?: XmlNode): HTMLElement | undefined {
    const [name = ''] = code.trim().split(/\s+/)
    if (/^formcheckbox$/i.test(name)) return create('span', '', isTicked(answer) ? '☒' : '☐')
    if (/^formdropdown$/i.test(name)) return create('span', '', chosenEntry(answer))
    const [, button] = /^\s*macrobutton\s+\S+\s(.+)/i.exec(code) ?? []
    if (button) return create('span', '', button.trim())
    const [, equation] = EQUATION.exec(code) ?? []
    if (equation) return buildEquation(equation)
    if (/^page$/i.test(name)) return create('span', '', this.pageNumber())
    if (!/^(num|section)pages$/i.test(name)) return undefined
    const count = create('span', '', '…')
    count.dataset.pageCount = ''
    return count
  }

  /** Answers what takes the place of the field's result. */
  follow(node: XmlNode): HTMLElement | undefined {
    const field = this.open.at(-1)
    const kind = attributeOf(node, 'fldCharType')
    if (node.name === 'instrText') {
      if (field) field.code += node.text
    } else if (kind === 'begin')
      this.open.push({ code: '', answer: descend(node, 'ffData'), isResult: false, isReplaced: false })
    else if (kind === 'end' && field) {
      this.open.pop()
      if (!field.isResult && !this.isHidden) return this.valueOf(field.code, field.answer)
      const [, equation] = EQUATION.exec(field.code) ?? []
      // one within another
      const around = this.open.at(-1)
      if (equation && around && !around.isResult) around.code += equation
    } else if (kind === 'separate' && field) {
      field.isResult = true
      const value = this.valueOf(field.code, field.answer)
      field.isReplaced = value !== undefined
      const [, anchor, address] = /^\s*HYPERLINK\s+(\\l\s+)?"([^"]*)"/i.exec(field.code) ?? []
      if (address && (anchor || isWebAddress(address))) field.link = anchor ? `#${address}` : address
      // others may calculate with it
      return this.open.slice(0, -1).some(isHiding) ? undefined : value
    }
    return undefined
  }

  /** Codes aren't shown, nor results that were replaced. */
  get isHidden(): boolean {
    return this.open.some(isHiding)
  }

  get link(): string | undefined {
    return this.open.findLast(({ link }) => link)?.link
  }
}

function isTicked(answer: XmlNode | undefined): boolean {
  const box = descend(answer, 'checkBox')
  return isSet(descend(box, 'checked') ?? descend(box, 'default'))
}

function chosenEntry(answer: XmlNode | undefined): string {
  const list = descend(answer, 'ddList')
  const index = Number(attributeOf(descend(list, 'result') ?? descend(list, 'default')) ?? 0)
  const entries = childrenOf(list, 'listEntry')
  return attributeOf(entries[index] ?? entries[0]) ?? ''
}
