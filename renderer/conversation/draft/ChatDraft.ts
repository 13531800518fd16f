import { atom, getDefaultStore } from 'jotai'
import { type Capability, NO_CAPABILITY } from '../../conversationList'
import { persistedLocale } from '../../shell/texts/locale'
import type { UploadFileRecord } from '../../../shared/files'
import type { Id } from '../../../shared/service/endpoint'
import { type FileFacts, type QueuedFile, recordOf, type Unarrived } from '../../uploads'
import type { Pictures, Question } from '../asking/question'
import type { ChatState } from '../ChatSession'
import { joinTexts } from '../../shell/utilities/unsentText'
import { type Additions, refusalOf, type RefusalRule } from './additions'
import { codeOf, isLasting, withTemplate } from './capabilities'
import { DraftFiles } from './files'
import { gatherQuestion } from './gatherQuestion'
import { PictureQueue } from './pictures'
import { buildTaskPrompt, type TemplateValues } from './taskPrompts'

export interface DraftContent {
  /** As it stands in the composer. */
  text: string
  /** A passage of an answer that it is about. */
  quote: string
  capability: Capability
  /** What was chosen to fill the gaps of the capability's prompt. */
  values: TemplateValues
  additions: Additions
}

interface KeptDraft extends DraftContent {
  pictures: NonNullable<Pictures['fileList']>
  /** Those that the service doesn't bring back by itself. */
  files: UploadFileRecord[]
  unarrived: { pictures: Unarrived[]; files: Unarrived<FileFacts>[] }
}

const nothing: DraftContent = { text: '', quote: '', capability: NO_CAPABILITY, values: {}, additions: {} }
const atoms = getDefaultStore()

/** The next question of a conversation: it waits there for the user's return, also when the page is loaded again. */
export class ChatDraft {
  readonly content = atom(nothing)
  readonly files = new DraftFiles(this)
  readonly pictures = new PictureQueue()
  /** The service was told to answer everything here in the way of one capability. */
  isSetToService = false
  /** The same for whoever reads atoms. */
  readonly pictureList = atom<readonly QueuedFile[]>([])

  /** @param chatId empty until the conversation exists */
  constructor(public chatId: Id) {
    this.pictures.files.subscribe((files) => atoms.set(this.pictureList, files))
  }

  get now(): DraftContent {
    return atoms.get(this.content)
  }

  get text(): string {
    return this.now.text
  }

  /** Of its text, its files or anything else in it, for as long as the draft exists. */
  onChange(listener: () => void): void {
    atoms.sub(this.content, listener)
    this.files.files.subscribe(listener)
    this.pictures.files.subscribe(listener)
  }

  /** What was typed behind a text that has been sent. */
  textBehind(sent: string): string {
    return this.text.startsWith(sent) ? this.text.slice(sent.length) : this.text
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

  /** Nothing waits: a template alone asks nothing. */
  get isBlank(): boolean {
    return (
      withTemplate(this.now.text, '').trim() === '' &&
      [this.files, this.pictures].every(({ files }) => files.getState().length === 0)
    )
  }

  /** As it outlives its page; empty when there is nothing to keep. */
  get forReload(): string {
    return this.isBlank ? '' : this.keep(this.now)
  }

  /** Joins what stands there already. */
  restore(kept: string): void {
    const { pictures, files, unarrived, ...content } = JSON.parse(kept) as KeptDraft
    this.receive(content)
    this.files.restore(files, 'DataAnalysis')
    this.pictures.put(
      pictures.map(({ fileName = '', fileUrl }) => ({ name: fileName, stored: fileUrl, status: 'ready' })),
    )
    this.files.bringBack(unarrived.files)
    this.pictures.bringBack(unarrived.pictures)
  }

  /** Goes on with what the conversation is for. */
  goOnWith(capability: Capability): void {
    this.change({ capability })
  }

  /** Why it can't go yet, before anything is taken out of it. */
  refusal(rules: readonly RefusalRule[], conversation: ChatState, text = this.now.text): string | undefined {
    return refusalOf(rules, this.gather({ ...this.now, text }), conversation, this)
  }

  /**
   * Hands the whole question over, and is empty then but for a capability that lasts. `giveBack` is for one that never
   * arrived.
   * @param text as it stood when it was sent: what was typed behind it belongs to the next question
   */
  take(text = this.now.text): { question: Question; giveBack: () => void } {
    const { capability } = this.now
    const content = { ...this.now, text }
    const question = { ...this.gather(content), forReload: this.keep(content) }
    this.change({
      ...nothing,
      text: this.textBehind(text),
      capability: isLasting(capability.buttonsName) ? capability : NO_CAPABILITY,
    })
    const [files, pictures] = [this.files.take(), this.pictures.take()]
    const giveBack = (): void => {
      this.receive(content)
      files.giveBack()
      pictures.giveBack()
    }
    return { question: { ...question, giveBack }, giveBack }
  }

  /** Returns what stood there. */
  clear(): DraftContent {
    const content = this.now
    this.change(nothing)
    return content
  }

  /** Joins what stands there already. */
  receive(content: DraftContent): void {
    const text = joinTexts(content.text, this.now.text)
    this.change({ ...content, text })
  }

  change(change: Partial<DraftContent>): void {
    atoms.set(this.content, (content) => ({ ...content, ...change }))
  }

  private keep(content: DraftContent): string {
    const kept: KeptDraft = {
      ...content,
      pictures: this.pictures.asPictures.fileList ?? [],
      files: this.files.unbound,
      unarrived: { pictures: this.pictures.unarrived, files: this.files.unarrived },
    }
    return JSON.stringify(kept)
  }

  private gather({ text, quote, capability, values, additions }: DraftContent): Question {
    const { buttonsName } = capability
    const topic = buttonsName === 'image_generation' ? withTemplate(text, '') : text
    const prompt = buildTaskPrompt(topic, values, buttonsName, persistedLocale) || text
    const { plugins, ...others } = additions
    const question = gatherQuestion(prompt, buttonsName)
    return {
      ...question,
      ...others,
      ...(plugins && { plugins: { enabled: '', ...question.plugins, ...plugins } }),
      quote,
      files: this.files.files.getState().map((file) => {
        const { fileId, ...record } = recordOf(file)
        return { ...record, fileId: fileId ?? undefined }
      }),
      pictures: this.pictures.asPictures,
    }
  }
}
