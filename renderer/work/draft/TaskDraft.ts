import { createStore } from 'zustand/vanilla'
import { normalizeSkillSelections, type SkillSelection, validateSkillSelections } from '../../conversation'
import type { Id } from '../../../shared/service/endpoint'
import { failureText, isCancelled } from '../../shell/api'
import { uploadTexts } from '../../uploads'
import type { Capability } from '../capability'
import type { TaskQuestion } from '../runtime/TaskRuntime'
import { type DraftFile, toAttachment, uploadTaskFile } from './taskFiles'

interface DraftState {
  /** Counts the questions that came back: their text stands in the composer again. */
  returned: number
  skills: SkillSelection[]
  files: DraftFile[]
}

const UPLOAD_FAILED = '没能上传'
let lastFile = 0

/** What stands in the composer of a conversation and hasn't been sent: it waits there for the user's return. */
export class TaskDraft {
  /** The text area holds it while it is on the screen. */
  text = ''
  readonly state = createStore<DraftState>()(() => ({ returned: 0, skills: [], files: [] }))
  private readonly uploads = new Map<number, AbortController>()

  setText(text: string): void {
    this.text = text
  }

  addSkill({ key, title, kind, icon }: Capability): void {
    const skill = { name: key, displayname: title, type: kind, icon }
    this.state.setState(({ skills }) => ({ skills: normalizeSkillSelections([...skills, skill]) }))
  }

  removeSkill(name: string): void {
    this.state.setState(({ skills }) => ({ skills: skills.filter((skill) => skill.name !== name) }))
  }

  /** @param findConversation files belong to one: the first creates it */
  addFiles(files: readonly File[], findConversation: () => Promise<Id>): void {
    const added = files.map((file): DraftFile => ({ id: ++lastFile, name: file.name, file, status: 'uploading' }))
    this.state.setState((state) => ({ files: [...state.files, ...added] }))
    for (const draft of added) void this.upload(draft, findConversation)
  }

  /** The file of a suggestion lies on the web already; another suggestion takes its place. */
  setSuggestedFile(suggested?: { name: string; address: string }): void {
    this.state.setState(({ files }) => ({
      files: [
        ...files.filter(({ address }) => !address),
        ...(suggested ? [{ id: ++lastFile, status: 'ready' as const, ...suggested }] : []),
      ],
    }))
  }

  removeFile(id: number): void {
    this.uploads.get(id)?.abort()
    this.state.setState(({ files }) => ({ files: files.filter((file) => file.id !== id) }))
  }

  /** What keeps the question from being sent; empty when nothing does. */
  refusal(): string {
    const { skills, files } = this.state.getState()
    if (files.some(({ status }) => status === 'uploading')) return uploadTexts.chatFileUploading
    if (files.some(({ status }) => status === 'error')) return uploadTexts.chatFileFail
    return validateSkillSelections({ text: this.text, skills })
  }

  /** Hands the question over and is empty then. `giveBack` is for a question that never arrived. */
  take(): { question: TaskQuestion; giveBack: () => void } {
    const { text } = this
    const { skills, files } = this.state.getState()
    this.clear()
    const giveBack = (): void => {
      this.text = [text, this.text].filter(Boolean).join('\n')
      this.state.setState((state) => ({
        returned: state.returned + 1,
        skills: normalizeSkillSelections([...skills, ...state.skills]),
        files: [...files, ...state.files],
      }))
    }
    return { question: { text, skills, attachments: files.flatMap(toAttachment) }, giveBack }
  }

  clear(): void {
    for (const upload of this.uploads.values()) upload.abort()
    this.text = ''
    this.state.setState({ skills: [], files: [] })
  }

  private async upload({ id, file }: DraftFile, findConversation: () => Promise<Id>): Promise<void> {
    const upload = new AbortController()
    this.uploads.set(id, upload)
    try {
      const chatId = await findConversation()
      if (upload.signal.aborted || !file) return
      const storageKey = await uploadTaskFile(chatId, file, upload.signal)
      this.change(id, { status: 'ready', storageKey })
    } catch (error) {
      if (upload.signal.aborted) return
      const detail = isCancelled(error) ? UPLOAD_FAILED : failureText(error, UPLOAD_FAILED)
      this.change(id, { status: 'error', detail: detail ?? UPLOAD_FAILED })
    } finally {
      this.uploads.delete(id)
    }
  }

  private change(id: number, change: Partial<DraftFile>): void {
    this.state.setState(({ files }) => ({
      files: files.map((file) => (file.id === id ? { ...file, ...change } : file)),
    }))
  }
}
