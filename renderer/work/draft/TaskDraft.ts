import { createStore } from 'zustand/vanilla'
import { normalizeSkillSelections, type SkillSelection, validateSkillSelections } from '../../conversation'
import type { Id } from '../../../shared/service/endpoint'
import { type Unarrived, UploadQueue } from '../../uploads'
import type { Capability } from '../capability'
import type { TaskQuestion } from '../runtime/TaskRuntime'
import { joinTexts, typedSince } from '../../shell/utilities/unsentText'
import { type TaskFile, toAttachment, uploadTaskFile } from './taskFiles'

interface DraftState {
  /** Counts the questions that came back: their text stands in the composer again. */
  returned: number
  skills: SkillSelection[]
}

interface KeptDraft {
  text: string
  skills: SkillSelection[]
  /** Those that have arrived. */
  files: { name: string; size?: number; stored: TaskFile }[]
  unarrived: Unarrived[]
}

/** What stands in the composer of a conversation and hasn't been sent: it waits there for the user's return. */
export class TaskDraft {
  /** The text area holds it while it is on the screen. */
  text = ''
  readonly state = createStore<DraftState>()(() => ({ returned: 0, skills: [] }))
  readonly uploads = new UploadQueue<TaskFile>({
    outlivesPage: true,
    store: async ({ file }, { signal, onProgress }) => {
      // once it is there, all files of this draft belong to it
      this.conversation ??= this.findConversation()
      const chatId = await this.conversation.catch((error: unknown) => {
        this.conversation = undefined
        throw error
      })
      signal.throwIfAborted()
      return { storageKey: await uploadTaskFile(chatId, file!, { signal, onProgress }) }
    },
  })
  private conversation: Promise<Id> | undefined
  private findConversation = (): Promise<Id> => Promise.reject(new Error('Nobody has added a file'))

  /** @param onChange of its text, its skills or its files */
  constructor(private readonly onChange: () => void) {
    this.state.subscribe(onChange)
    this.uploads.files.subscribe(onChange)
  }

  setText(text: string): void {
    this.text = text
    this.onChange()
  }

  addSkill({ key, title, kind, icon }: Capability): void {
    this.addSkills([{ name: key, displayname: title, type: kind, icon }])
  }

  addSkills(added: readonly SkillSelection[]): void {
    this.state.setState(({ skills }) => ({ skills: normalizeSkillSelections([...skills, ...added]) }))
  }

  removeSkill(name: string): void {
    this.state.setState(({ skills }) => ({ skills: skills.filter((skill) => skill.name !== name) }))
  }

  /** @param findConversation files belong to one: the first creates it */
  addFiles(files: readonly File[], findConversation: () => Promise<Id>): void {
    this.findConversation = findConversation
    this.uploads.add(files)
  }

  retryFile(id: string, findConversation: () => Promise<Id>): void {
    this.findConversation = findConversation
    this.uploads.retry(id)
  }

  /** The file of a suggestion lies on the web already; another suggestion takes its place. */
  setSuggestedFile(suggested?: { name: string; address: string }): void {
    for (const { id, stored } of this.uploads.files.getState()) if (stored?.address) this.uploads.remove(id)
    if (!suggested) return
    const { name, address } = suggested
    this.uploads.put([{ name, status: 'ready', stored: { address } }])
  }

  /**
   * What keeps the question from being sent; empty when nothing does.
   * @param text that is to be sent with all that is attached
   */
  refusal(text = this.text): string {
    return this.uploads.refusal() || validateSkillSelections({ text, skills: this.state.getState().skills })
  }

  /**
   * Hands the question over and is empty then. `giveBack` is for a question that never arrived.
   * @param text as it stood when it was sent: what was typed behind it belongs to the next question
   */
  take(text = this.text): { question: TaskQuestion; giveBack: () => void } {
    const next = typedSince(this.text, text).trimStart() // it stands on a line of its own behind one that came back
    const { skills } = this.state.getState()
    const { files, giveBack: giveFilesBack } = this.uploads.take()
    this.clear()
    this.setText(next)
    const giveBack = (): void => {
      this.text = joinTexts(text, this.text)
      giveFilesBack()
      this.state.setState((state) => ({
        returned: state.returned + 1,
        skills: normalizeSkillSelections([...skills, ...state.skills]),
      }))
    }
    return { question: { text, skills, attachments: files.flatMap(toAttachment) }, giveBack }
  }

  /** As it outlives its page; empty when there is nothing to keep. */
  get forReload(): string {
    const { text, uploads } = this
    const { skills } = this.state.getState()
    const files = uploads.files
      .getState()
      .flatMap(({ name, size, status, stored }) => (status === 'ready' && stored ? { name, size, stored } : []))
    const kept: KeptDraft = { text, skills, files, unarrived: uploads.unarrived }
    return text || skills.length + files.length + kept.unarrived.length > 0 ? JSON.stringify(kept) : ''
  }

  /** Joins what stands there already. */
  restore(kept: string): void {
    const { text, skills, files, unarrived } = JSON.parse(kept) as KeptDraft
    this.text = joinTexts(this.text, text)
    this.addSkills(skills)
    this.uploads.put(files.map((file) => ({ ...file, status: 'ready' })))
    this.uploads.bringBack(unarrived)
  }

  clear(): void {
    this.uploads.clear()
    this.text = ''
    this.state.setState({ skills: [] })
  }
}
