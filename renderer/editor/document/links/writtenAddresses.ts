/**
 * Typed and pasted addresses become links. The library that finds them takes all up to the next blank for the address, but
 * Chinese sentences go on right behind it.
 */
import { combineTransactionSteps, PasteRule } from '@tiptap/core'
import { isHistoryTransaction } from '@tiptap/pm/history'
import type { MarkType } from '@tiptap/pm/model'
import { Plugin } from '@tiptap/pm/state'
import { AddMarkStep, type Step } from '@tiptap/pm/transform'

const END = '\\s、。〈-】〔-〟！-～“”‘’…—'
/** Text without an end of an address. Chinese words go on with it only behind certain signs, as in "/item/番茄炒蛋". */
const UNBROKEN = new RegExp(`(?:[^${END}\\p{Script=Han}]|(?<=[-/=?&#_])\\p{Script=Han}[^${END}/=?&#]*)+`, 'gu')

/** Links that are there already, as those of pasted HTML, stay, and so does code. */
export const findUnbroken = ({ find, handler }: PasteRule, type: MarkType): PasteRule =>
  new PasteRule({
    find: (text, event) =>
      [...text.matchAll(UNBROKEN)].flatMap(({ 0: piece, index }) => {
        const found = typeof find === 'function' ? find(piece, event) : null
        return (found ?? []).map((address) => ({ ...address, index: index + address.index }))
      }),
    handler: (found) => {
      const { state, range } = found
      const isKept = [type, type.schema.marks.code!].some((mark) => state.doc.rangeHasMark(range.from, range.to, mark))
      if (!isKept) handler(found)
    },
  })

/** Takes the rest of the sentence out of the links that the library makes while one types. */
export function endLinks(type: MarkType): Plugin {
  const isLinking = (step: Step): step is AddMarkStep => step instanceof AddMarkStep && step.mark.type === type
  return new Plugin({
    appendTransaction(transactions, { doc }, { tr }) {
      if (!transactions.some(({ steps }) => steps.some(isLinking))) return null
      if (transactions.some((one) => isHistoryTransaction(one) || one.getMeta('preventAutolink'))) return null
      const { steps, mapping } = combineTransactionSteps(doc, [...transactions])
      for (const [index, step] of steps.entries()) {
        if (!isLinking(step)) continue
        const address = String(step.mark.attrs.href)
        const [own = ''] = address.match(UNBROKEN) ?? []
        const rest = address.slice(own.length)
        if (!rest) continue
        const later = mapping.slice(index + 1)
        const [from, to] = [later.map(step.from), later.map(step.to)]
        const end = tr.doc.textBetween(from, to).endsWith(rest) ? to - rest.length : to
        tr.removeMark(from, to, type).addMark(from, end, type.create({ href: own }))
      }
      return tr.docChanged ? tr : null
    },
  })
}
