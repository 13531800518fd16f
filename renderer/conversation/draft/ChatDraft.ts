import { atom, getDefaultStore } from 'jotai'
import { type Capability, NO_CAPABILITY } from '../../conversationList'
import type { Additions } from './additions'
import { codeOf, withTemplate } from './capabilities'
import type { TemplateValues } from './taskPrompts'

export interface DraftContent {
  /** As it stands in the composer. */
  text: string
  capability: Capability
  /** What was chosen to fill the gaps of the capability's prompt. */
  values: TemplateValues
  additions: Additions
}

const nothing: DraftContent = { text: '', capability: NO_CAPABILITY, values: {}, additions: {} }
const atoms = getDefaultStore()

/** The next question of a conversation: it waits there for the user's return, also when the page is loaded again. */
export class ChatDraft {
  readonly content = atom(nothing)

  get now(): DraftContent {
    return atoms.get(this.content)
  }

  setText(text: string): void {
    if (text !== this.now.text) this.change({ text })
  }

  /** Its template takes the place of the former one's. @param buttonsName empty for a plain question */
  choose(buttonsName: string): void {
    const { capability, text, additions } = this.now
    if (buttonsName === capability.buttonsName) return
    this.change({
      capability: { buttonsName, buttonsType: codeOf(buttonsName) },
      text: withTemplate(text, buttonsName),
      values: {},
      additions: { ...additions, slideTemplate: undefined, writingForm: undefined },
    })
  }

  /** Fills the gaps of the capability's prompt. */
  fill(values: TemplateValues): void {
    this.change({ values })
  }

  /** Of each kind the last one counts; `undefined` takes it away. */
  add(additions: Additions): void {
    this.change({ additions: { ...this.now.additions, ...additions } })
  }

  /** Nothing was said yet: a template alone asks nothing. */
  get isBlank(): boolean {
    return withTemplate(this.now.text, '').trim() === ''
  }

  /** Hands over what stands there, and is empty then. `giveBack` is for a question that never arrived. */
  take(): { content: DraftContent; giveBack: () => void } {
    const content = this.now
    this.change(nothing)
    return { content, giveBack: () => this.receive(content) }
  }

  /** Joins what stands there already. */
  receive(content: DraftContent): void {
    const text = [content.text, this.now.text].filter(Boolean).join('\n')
    this.change({ ...content, text })
  }

  change(change: Partial<DraftContent>): void {
    atoms.set(this.content, (content) => ({ ...content, ...change }))
  }
}
