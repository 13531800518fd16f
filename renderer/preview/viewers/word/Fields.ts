import { isWebAddress } from '../../../shell/openLink'
import type { XmlNode } from '../office/xml'
import { create } from './elements'
import { attributeOf } from './properties'

interface Field {
  code: string
  isResult: boolean
  isReplaced: boolean
  link?: string
}

/** Fields are written as a code, a sign between, and their last result. */
export class Fields {
  private readonly open: Field[] = []

  constructor(private readonly pageNumber: () => string) {}

  /** Undefined: what the file holds as the field's last result is right. */
  valueOf(code: string): HTMLElement | undefined {
    const [name = ''] = code.trim().split(/\s+/)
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
    } else if (kind === 'begin') this.open.push({ code: '', isResult: false, isReplaced: false })
    else if (kind === 'end') this.open.pop()
    else if (kind === 'separate' && field) {
      field.isResult = true
      const value = this.valueOf(field.code)
      field.isReplaced = value !== undefined
      const [, anchor, address] = /^\s*HYPERLINK\s+(\\l\s+)?"([^"]*)"/i.exec(field.code) ?? []
      if (address && (anchor || isWebAddress(address))) field.link = anchor ? `#${address}` : address
      return value
    }
    return undefined
  }

  /** Codes aren't shown, nor results that were replaced. */
  get isHidden(): boolean {
    return this.open.some(({ isResult, isReplaced }) => !isResult || isReplaced)
  }

  get link(): string | undefined {
    return this.open.findLast(({ link }) => link)?.link
  }
}
