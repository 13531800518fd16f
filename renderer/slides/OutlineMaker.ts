import { createStore } from 'zustand'
import type { Id } from '../../shared/service/endpoint'
import type { ReportFile } from '../answers'
import { fileNameOf } from '../conversation'
import { reportAnswer } from '../conversationList'
import { ClientError, isTold } from '../shell/api'
import { config } from '../shell/environment'
import { ask } from '../shell/host'
import { openLink } from '../shell/openLink'
import { popups } from '../shell/popups'
import { intoObjectStore, type QueuedFile, rulesOf, UploadQueue } from '../uploads'
import {
  type Deck,
  deckOf,
  type DeckSettings,
  firstSaveParams,
  getGengrationParams,
  outlineRequest,
  storedDeck,
  usualSettings,
} from './generationParams'
import { genOutlineAdvanced, getPptModelParameter, tempSaveAdvanced } from './slidesApi'
import { THESIS } from './options'
import { chosenTemplate, templateToSend } from './template'

/** Other windows read the step from the host's store: while it is "outline", they don't ask. */
type GenerationProcess = 'asking' | 'select-template' | 'outline' | 'edit-outline'

interface MakerState {
  process: GenerationProcess
  /** Undefined until the service has written an outline. */
  deck?: Deck
  isGenerating: boolean
}

/** An outline with its settings and reference files. Each change makes a new deck or a new list. */
interface Work {
  deck: Deck
  files: readonly QueuedFile[]
}

const isSame = (one: Work, other: Work | undefined): boolean => one.deck === other?.deck && one.files === other.files

const NO_COMMAND = 110004

/** The next outline begins with them. */
let lastSettings: DeckSettings = usualSettings

/** What was changed in stored outlines and not stored before they were left: it waits there. */
const unsaved = new Map<string, Work>()

/** Its beginning, without what a file's name can't hold. */
const pastedName = (text: string): string =>
  `${Array.from(text)
    .slice(0, 5)
    .join('')
    .replaceAll(/[\\/:*?"<>|\p{Cc}]/gu, '_')}.txt`

/** An outline on its way from a report to a deck. It remembers its conversation, whatever the user opens meanwhile. */
export class OutlineMaker {
  readonly state = createStore<MakerState>()(() => ({ process: 'select-template', isGenerating: false }))
  /** Reference files. */
  readonly files = new UploadQueue({ rules: rulesOf('MultiDocumentone'), store: intoObjectStore })
  private ending = new AbortController()
  /** As the service has it; unknown as long as nobody has read or stored it. */
  private stored?: Work
  /** As the service wrote it for a report. */
  private written?: Work

  constructor(
    readonly chatId: Id,
    private readonly title: string,
  ) {}

  static ofReport({ chatId, title, link }: ReportFile): OutlineMaker {
    const maker = new OutlineMaker(chatId, title)
    maker.files.put([{ name: title, stored: link, status: 'ready' }])
    return maker
  }

  static ofStored(chatId: Id, stored: unknown): OutlineMaker {
    const { deck, fileUrls } = storedDeck(stored)
    const maker = new OutlineMaker(chatId, deck.titles.title)
    maker.files.put(fileUrls.map((link) => ({ name: fileNameOf(link), stored: link, status: 'ready' })))
    maker.stored = maker.workWith(deck)
    const kept = unsaved.get(String(chatId))
    if (kept) {
      maker.files.clear()
      // uploads ended when the outline was left: they begin again
      maker.files.put(kept.files.map((file) => (file.status === 'uploading' ? { ...file, status: 'waiting' } : file)))
    }
    maker.state.setState({ process: 'edit-outline', deck: kept?.deck ?? deck })
    return maker
  }

  /** Whether something would be lost with the page, or if the outline of a report was left. */
  get isChanged(): boolean {
    const { deck } = this.state.getState()
    if (!deck) return false
    const work = this.workWith(deck)
    return !isSame(work, this.written) && !isSame(work, this.stored)
  }

  /** With the chosen template: to the outline, which is written when there is none yet. */
  async goOn(): Promise<void> {
    const { process, deck } = this.state.getState()
    if (process !== 'select-template') return
    if (!chosenTemplate()) return void popups.message.error('请选择模板')
    this.enter(deck ? 'edit-outline' : 'outline')
    if (deck) return
    const { signal } = this.ending
    const request = outlineRequest(this.title, this.files.stored, lastSettings)
    try {
      const reply = await genOutlineAdvanced(request, signal)
      if (signal.aborted) return
      if (!reply) throw new Error('The service answered no outline')
      const written = deckOf(reply, request, lastSettings)
      this.keep(written)
      this.written = this.workWith(written)
      unsaved.delete(String(this.chatId))
      this.enter('edit-outline')
      tempSaveAdvanced(firstSaveParams(written, this.files.stored), this.chatId, templateToSend()).catch(
        (error: unknown) => console.warn('The new outline was not stored', error),
      )
    } catch (error) {
      if (signal.aborted) return
      this.enter('select-template')
      if (error instanceof ClientError && error.detail?.code === NO_COMMAND)
        void popups.message.error(error.msg || '请输入指令')
      else if (!isTold(error)) {
        console.warn('No outline was written', error)
        void popups.message.error('解析异常，请重试')
      }
    }
  }

  /** To take another template; the outline stays as it is. */
  goBack(): void {
    if (!this.state.getState().isGenerating) this.enter('select-template')
  }

  change(change: (deck: Deck) => Partial<Deck>): void {
    const { deck } = this.state.getState()
    if (!deck) return
    this.keep({ ...deck, ...change(deck) })
  }

  /** Reference files: the deck is made of them from now on. */
  addFiles(files: readonly File[]): void {
    const { process, deck } = this.state.getState()
    const rules = rulesOf('MultiDocumentone', { isThesis: deck?.askParamsCopy.taskType === THESIS })
    if (process !== 'edit-outline' || this.files.add(files, rules).length === 0) return
    this.change(({ mainContentConfig }) => ({
      mainContentConfig: { ...mainContentConfig, type: 'docs', isOnlineSearch: false },
    }))
  }

  /** A text as a reference file. False: there is none, and the user was told. */
  addText(text: string): boolean {
    if (!text.trim()) {
      void popups.message.info('请输入纯文本内容')
      return false
    }
    this.addFiles([new File([text], pastedName(text), { type: 'text/plain' })])
    return true
  }

  /** Keeps the outline with its conversation. */
  async save(): Promise<void> {
    const { deck } = this.state.getState()
    const refusal = deck?.mainContentConfig.type === 'docs' && this.files.refusal()
    if (refusal) return void popups.message.warning(refusal)
    if (!deck) return
    const work = this.workWith(deck)
    try {
      await tempSaveAdvanced(getGengrationParams(deck, this.files.stored), this.chatId)
      this.stored = work
      if (isSame(work, unsaved.get(String(this.chatId)))) unsaved.delete(String(this.chatId)) // left meanwhile
      void popups.message.success('暂存大纲成功')
    } catch (error) {
      console.warn('The outline was not stored', error)
      void popups.message.error('操作频繁，请稍后再试')
    }
  }

  /** Makes the deck and opens it. False: it wasn't made, and everything is still there. */
  async generate(): Promise<boolean> {
    const { deck, isGenerating } = this.state.getState()
    if (!deck || isGenerating) return false
    const refusal = deck.mainContentConfig.type === 'docs' && this.files.refusal()
    if (refusal) {
      void popups.message.warning(refusal)
      return false
    }
    const { signal } = this.ending
    this.state.setState({ isGenerating: true })
    try {
      const id = await getPptModelParameter(
        { ...getGengrationParams(deck, this.files.stored), chatId: this.chatId },
        signal,
      )
      if (signal.aborted) return false
      if (!id) throw new Error('The service named no deck')
      openLink(`${config.PALLORA}/ppt?id=${encodeURIComponent(id)}&from=ondrel&generate=1`)
      return true
    } catch (error) {
      if (signal.aborted) return false
      console.warn('No deck was made', error)
      void popups.message.error('生成失败，请重试')
      return false
    } finally {
      if (!signal.aborted) this.state.setState({ isGenerating: false })
    }
  }

  /** Nothing comes any more. */
  end(): void {
    this.keepUnsaved()
    this.ending.abort('The outline was left')
    this.ending = new AbortController()
    this.files.clear()
    this.enter('asking')
  }

  private keepUnsaved(): void {
    const { deck } = this.state.getState()
    if (!deck || !this.stored) return
    const work = this.workWith(deck)
    if (isSame(work, this.stored)) unsaved.delete(String(this.chatId))
    else unsaved.set(String(this.chatId), work)
  }

  private workWith(deck: Deck): Work {
    return { deck, files: this.files.files.getState() }
  }

  private keep(deck: Deck): void {
    const { textConfig, aiRemark, mainContentConfig } = deck
    lastSettings = { textConfig, aiRemark, mainContentConfig }
    this.state.setState({ deck })
  }

  private enter(process: GenerationProcess): void {
    this.state.setState({ process })
    const isWriting = process === 'outline'
    reportAnswer('slides', { loading: isWriting, complete: !isWriting })
    ask('store:set', 'ppt-gen-process', process).catch((error: unknown) =>
      console.warn('The host did not take the step of the outline', error),
    )
  }
}
