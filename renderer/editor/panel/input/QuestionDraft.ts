/*
 * Holds the question being written: a text field with chips, the passage or picture it is about,
 * its files and its switched-on capabilities. The field is the source of `text` and `tags`: a
 * change of its document goes through `takeField` into the store, which views read, so whoever
 * wants other words or chips changes the field. A question is one for a picture as long as the
 * `image-generation` chip stands in it. `send` checks the draft, hands it to the chat and clears
 * it once the chat accepts. `dispose` puts the draft away under the key of its chat, where the
 * next draft with that key finds it.
 */
import type { Editor, JSONContent } from '@tiptap/core'
import { createStore } from 'zustand/vanilla'
import type { ImageDicts } from '../../../../shared/service/editor'
import type { UploadQueue } from '../../../uploads'
import type { ChatAttachment } from '../../chat/EditorChatMessage'
import type { EditorServices } from '../../service/createVedrixServices'
import { focusOn } from '../../document/cursor'
import { editorMessage } from '../../service/editorMessage'
import type { EditorChat } from '../EditorChat'
import { createAttachments, rulesFor, withType } from './attachments'
import { knownDicts, loadImageDicts, sizeForRatio, toAspectRatio } from './imageDicts'
import { createQuestionField, insertTag, removeTags, serializeTagInput, setText } from './questionField'
import type { TagData } from './TagNode'

/**
 * Compared with the whole text of the field, so the words of the style and shape chips count, too.
 */
export const MOST_CHARACTERS = 4_000

/** A picture of the document that the question is about. */
export interface QuoteImage {
  src: string
  fileName: string
  fileSize?: number
  fileId: string
}

export type Capability = 'web_search' | 'deep_think'

export interface DraftState {
  text: string
  /** The chips of a picture to be drawn. */
  tags: readonly TagData[]
  /** The passage of the document that the question is about. */
  quote: string
  quoteImage: QuoteImage | null
  /** They stay for the next question. */
  capabilities: readonly Capability[]
}

/** What waits while its editor is closed. */
interface KeptDraft {
  state: DraftState
  field: JSONContent
  /** Files on their way still arrive. */
  uploads: UploadQueue<ChatAttachment>
}
/**
 * Lives as long as the module. An entry isn't removed when a draft takes it up; the next `dispose`
 * with the same key overwrites it.
 */
const keptDrafts = new Map<string, KeptDraft>()

interface DraftOptions {
  chat: EditorChat
  services: EditorServices
  hint: string
}

/** The next question to the editor's assistant. It outlives its editor until it is sent. */
export class QuestionDraft {
  readonly store = createStore<DraftState>(() => ({
    text: '',
    tags: [],
    quote: '',
    quoteImage: null,
    capabilities: [],
  }))
  readonly field: Editor
  readonly uploads: UploadQueue<ChatAttachment>

  constructor(private readonly options: DraftOptions) {
    const { chat, services, hint } = options
    const kept = keptDrafts.get(chat.key)
    this.uploads = kept?.uploads ?? createAttachments(services.attachmentApiService, chat.chatId)
    // The hint is a function because it changes with the kind of question; `takeField` has the
    // field ask for it again.
    this.field = createQuestionField(() => (this.isPicture ? '描述你想生成的图片...' : hint))
    this.field.on('update', ({ editor }) => this.takeField(serializeTagInput(editor.state.doc)))
    if (!kept) return
    // The state comes before the content: an update caused by filling the field then finds the
    // same kind of question and switches nothing.
    this.store.setState(kept.state)
    this.field.commands.setContent(kept.field)
  }

  get state(): DraftState {
    return this.store.getState()
  }

  get isPicture(): boolean {
    return isPicture(this.state)
  }

  write(text: string): void {
    // Replaces the whole document, chips included, so a question for a picture becomes a plain
    // one.
    setText(this.field, text)
  }

  askAbout(quote: string): void {
    this.store.setState({ quote, quoteImage: null })
    focusOn(this.field, 'end')
  }

  /** The question asks for a picture: with the style and the shape that most want, until others are chosen. */
  async drawPicture(about: Partial<Pick<DraftState, 'quote' | 'quoteImage'>> = {}): Promise<void> {
    // Has to be read before the chip goes in, since after that the question is one for a picture
    // in any case.
    const isNew = !this.isPicture
    this.store.setState({ quote: '', quoteImage: null, ...about })
    // The passage becomes the text if nothing was typed. This must come before the chip, because
    // `setText` would wipe it out.
    if (about.quote && !this.state.text) setText(this.field, about.quote)
    insertTag(this.field, { type: 'image-generation', value: 'image-gen', label: 'AI生图' })
    focusOn(this.field, 'end')
    // A question that already was one for a picture keeps the style and shape it has.
    if (!isNew) return
    // If loading fails, the question remains one for a picture, without chips for style and shape.
    const dicts = await loadImageDicts(this.options.services.apiFactory.getImageDictsService()).catch(() => null)
    const { defaultSize, defaultStyle } = dicts ?? {}
    // Much can happen during the wait: the editor was closed, the first chip deleted, or a style
    // or shape chosen by hand. More than one tag means the last, and a choice must not be
    // overwritten by the defaults.
    if (
      this.field.isDestroyed ||
      !this.isPicture ||
      this.state.tags.length > 1 ||
      !dicts ||
      !defaultSize ||
      !defaultStyle
    )
      return
    this.choose(styleTag(defaultStyle, dicts))
    // The chip holds a ratio, not a size: "1280x720" goes in as "16:9", and `send` looks up a size
    // for it.
    this.choose(ratioTag(toAspectRatio(defaultSize), dicts))
  }

  choose(tag: TagData): void {
    insertTag(this.field, tag)
  }

  /** Takes away what the question is about. What was typed stays. */
  forgetQuote(): void {
    // Read before it is cleared, for the comparison below.
    const { quote } = this.state
    this.store.setState({ quote: '', quoteImage: null })
    removeTags(this.field, ALL_TAGS)
    // Works only once the chips are gone, as their words are part of the text. If what is left is
    // just the passage that `drawPicture` put in, it goes, too; with other words added it stays.
    if (quote && this.state.text === quote) setText(this.field, '')
    focusOn(this.field, 'end')
  }

  toggle(capability: Capability): void {
    const { capabilities } = this.state
    this.store.setState({
      capabilities: capabilities.includes(capability)
        ? capabilities.filter((one) => one !== capability)
        : [...capabilities, capability],
    })
  }

  attach(chosen: readonly File[]): void {
    const listed = this.uploads.files.getState()
    // A file is known by size and name together, so one of the same name but another size can be
    // added.
    const known = new Set(listed.map(({ name, size }) => `${size} ${name}`))
    const files = chosen.map(withType)
    const isKnown = ({ name, size }: File): boolean => known.has(`${size} ${name}`)
    for (const { name } of files.filter(isKnown)) editorMessage.info({ content: `${name}: 文件已存在`, key: name })
    const fresh = files.filter((file) => !isKnown(file))
    if (fresh.length > 0) this.uploads.add(fresh, rulesFor(fresh, listed.length, this.isPicture))
  }

  detach(id: string): void {
    // Looked up before the removal, as its name and status are needed afterwards.
    const file = this.uploads.files.getState().find((one) => one.id === id)
    this.uploads.remove(id)
    if (file?.status === 'uploading') editorMessage.info({ content: `已取消 "${file.name}" 的上传`, key: file.name })
  }

  /** One of the ready-made questions; what is being typed waits. */
  askSkill(text: string, instruction: string): string | null {
    const { quote } = this.state
    const refusal = this.options.chat.ask({ text, instruction, quote })
    // The passage is used up by the question, but a refusal leaves it for another try.
    if (!refusal) this.store.setState({ quote: '' })
    return refusal
  }

  /** Why it can't be sent; null: it has been. Only then the field is empty again. */
  send(): string | null {
    const { text, quote, quoteImage, capabilities, tags } = this.state
    // The text is trimmed and the chip that begins a picture adds no words, so spaces or that chip
    // alone count as empty.
    if (!text) return '消息内容不能为空'
    if (text.length > MOST_CHARACTERS) return excessOf(text)
    if (this.uploads.isUploading) return '文件上传中，请稍候...'
    // A picture without a shape chip, or with a ratio that no known size has, is asked for with
    // `size` undefined.
    const ratio = tags.find(({ type }) => type === 'aspect-ratio')?.value
    const refusal = this.options.chat.ask({
      text,
      quote,
      articleImageUrl: quoteImage?.src,
      attachments: this.uploads.stored,
      capabilities: [...capabilities],
      ...(this.isPicture && { instruction: 'AI生图', size: ratio && sizeForRatio(ratio, knownDicts()?.sizes) }),
    })
    if (refusal) return refusal
    // what has failed wasn't sent: it stays to be tried again
    for (const { id, status } of this.uploads.files.getState()) if (status === 'ready') this.uploads.remove(id)
    // Text and tags aren't reset here: emptying the field below does that by way of `takeField`.
    this.store.setState({ quote: '', quoteImage: null })
    setText(this.field, '')
    return null
  }

  dispose(): void {
    // The content is read before the field is destroyed. The upload queue is handed on as it is,
    // not stopped.
    keptDrafts.set(this.options.chat.key, { state: this.state, field: this.field.getJSON(), uploads: this.uploads })
    this.field.destroy()
  }

  private takeField(content: Pick<DraftState, 'text' | 'tags'>): void {
    // The old kind has to be read before the new content is stored, or no change would be seen.
    const wasPicture = this.isPicture
    this.store.setState(content)
    if (wasPicture === this.isPicture) return
    // An empty transaction changes no document, so it causes no further update, but the
    // placeholder is drawn anew.
    this.field.view.dispatch(this.field.state.tr) // its hint is another one now
    if (this.isPicture) return
    this.store.setState({ quoteImage: null })
    // This calls `takeField` once more through the update. The question is plain before and after
    // that call, so it ends at the comparison above.
    removeTags(this.field, ALL_TAGS)
  }
}

export const isPicture = ({ tags }: Pick<DraftState, 'tags'>): boolean =>
  tags.some(({ type }) => type === 'image-generation')

export const excessOf = ({ length }: string): string =>
  `超出 ${length - MOST_CHARACTERS} 字，最多 ${MOST_CHARACTERS} 字`

const ALL_TAGS = ['image-generation', 'style', 'aspect-ratio'] as const

export const styleTag = (key: string, { styles = [] }: ImageDicts): TagData => ({
  type: 'style',
  value: key,
  label: styles.find((style) => style.key === key)?.description ?? key,
  prefix: ' 图片风格为 ',
})

export const ratioTag = (ratio: string, { sizes = [] }: ImageDicts): TagData => ({
  type: 'aspect-ratio',
  value: ratio,
  label: sizes.find(({ size }) => toAspectRatio(size) === ratio)?.description ?? ratio,
  prefix: '比例 ',
})
