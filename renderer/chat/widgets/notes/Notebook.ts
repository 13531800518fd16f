import { createStore } from 'zustand'
import type { Id } from '../../../../shared/service/endpoint'
import { type CollectionNote, notes as calls } from '../../../../shared/service/notes'
import { isCancelled } from '../../../shell/api'
import { call } from '../../../shell/api/call'
import { popups } from '../../../shell/popups'
import { tellFailure } from '../../../shell/tellFailure'
import { NO_CONTENT, type NoteField, unsavedNotes } from './unsavedNotes'

export type Note = Pick<CollectionNote, 'id' | NoteField> & { date: string }

const PAGE = 20
const FAILED = '请求出错'
interface NotebookState {
  /** As the service has them, newest first. */
  notes: readonly Note[]
  /** What the search found; null while nothing is searched for. */
  found: readonly Note[] | null
  selected: Id | null
  /** The selected one was made just now: the user goes on writing. */
  isNew: boolean
  isLoading: boolean
  hasMore: boolean
  /** The last page or search didn't come. */
  hasFailed: boolean
}

const readNote = ({ id, title, description, content, updateTime }: CollectionNote): Note => ({
  id,
  title: title ?? '',
  description: description ?? '',
  content: !content || content === NO_CONTENT ? '' : content,
  date: (updateTime ?? '').split(' ')[0] ?? '',
})

/** The user's notes while their panel is open. */
export class Notebook {
  readonly store = createStore<NotebookState>(() => ({
    notes: [],
    found: null,
    selected: null,
    isNew: false,
    isLoading: false,
    hasMore: true,
    hasFailed: false,
  }))
  private keyword = ''
  private lastCreation = -Infinity

  private get state(): NotebookState {
    return this.store.getState()
  }

  /** The next page; after a failure the same one again. */
  async loadMore(): Promise<void> {
    const { isLoading, hasMore, notes } = this.state
    if (isLoading || !hasMore || this.keyword) return
    this.store.setState({ isLoading: true, hasFailed: false })
    try {
      // counted from what is here: pages move when a note comes or goes
      const pageNo = Math.floor(notes.length / PAGE) + 1
      const page = (await call(calls.list, { query: { pageNo, pageSize: PAGE }, mustAnswer: true })) ?? []
      for (const note of page) unsavedNotes.bringBack(readNote(note))
      this.store.setState((state) => {
        const known = new Set(state.notes.map(({ id }) => id))
        const fresh = page.filter(({ id }) => !known.has(id)).map(readNote)
        const all = [...state.notes, ...fresh]
        return { notes: all, hasMore: fresh.length > 0, selected: state.selected ?? all[0]?.id ?? null }
      })
    } catch (error) {
      this.store.setState({ hasFailed: true })
      tellFailure(error, FAILED)
    } finally {
      this.store.setState({ isLoading: false })
    }
  }

  /** An empty text shows all notes again. */
  async search(text: string): Promise<void> {
    const keyword = text.trim()
    this.keyword = keyword
    this.store.setState({ hasFailed: false })
    if (!keyword) return this.store.setState({ found: null })
    try {
      const found = (await call(calls.search, { query: { keyword }, mustAnswer: true })) ?? []
      for (const note of found) unsavedNotes.bringBack(readNote(note))
      if (keyword === this.keyword) this.store.setState({ found: found.map(readNote) })
    } catch (error) {
      if (keyword !== this.keyword || isCancelled(error)) return
      this.store.setState({ found: [], hasFailed: true })
      tellFailure(error, FAILED)
    }
  }

  select(id: Id): void {
    void this.saveAll()
    this.store.setState({ selected: id, isNew: false })
  }

  /** A burst of clicks makes one note. Resolves whether there is a new one. */
  async create(): Promise<boolean> {
    const isBurst = performance.now() - this.lastCreation < 500
    this.lastCreation = performance.now()
    if (isBurst) return false
    void this.saveAll()
    try {
      const body = { content: NO_CONTENT, title: '', description: '' }
      const created = await call(calls.createByHand, { body, mustAnswer: true })
      if (!created) return false
      const note = { id: created.id, title: '', description: '', content: '', date: today() }
      this.keyword = ''
      this.store.setState(({ notes }) => ({
        notes: [note, ...notes],
        found: null,
        hasFailed: false,
        selected: note.id,
        isNew: true,
      }))
      tell('新建成功！')
      return true
    } catch (error) {
      tellFailure(error, FAILED)
      return false
    }
  }

  /** The note after it is selected. */
  async remove(id: Id): Promise<void> {
    this.store.setState({ selected: id, isNew: false })
    try {
      await call(calls.remove, { body: { noteId: id } })
    } catch (error) {
      return tellFailure(error, FAILED)
    }
    const { found, notes } = this.state
    const shown = found ?? notes
    const place = shown.findIndex((note) => note.id === id)
    const next = shown[place + 1] ?? shown[place - 1]
    const others = (list: readonly Note[]): Note[] => list.filter((note) => note.id !== id)
    this.store.setState((state) => ({
      notes: others(state.notes),
      found: state.found && others(state.found),
      selected: state.selected === id ? (next?.id ?? null) : state.selected,
    }))
    unsavedNotes.drop(id)
    tell('删除成功！')
  }

  /** What is stored, also from an earlier look at the notes, belongs to the list. */
  follow(): () => void {
    return unsavedNotes.onStored((id, field, text) => {
      const change = (list: readonly Note[]): Note[] =>
        list.map((known) => (String(known.id) === id ? { ...known, [field]: text } : known))
      this.store.setState(({ notes, found }) => ({ notes: change(notes), found: found && change(found) }))
      tell('笔记更新成功！')
    })
  }

  /** Stores whatever was typed. What can't be stored stays, and is tried again when the user leaves a field the next time. */
  async saveAll(): Promise<void> {
    const { notes, found } = this.state
    const known = [...notes, ...(found ?? [])]
    const saves = Object.entries(unsavedNotes.edits.getState()).flatMap(([id, texts]) => {
      const note = known.find((one) => String(one.id) === id)
      return (Object.keys(texts) as NoteField[]).map((field) => unsavedNotes.save(id, field, note?.[field]))
    })
    await Promise.all(saves.map((save) => save.catch((error: unknown) => tellFailure(error, FAILED))))
  }
}

let endWord = (): void => {}
/** One word at a time: several fields may be stored at once. */
function tell(text: string): void {
  endWord()
  endWord = popups.message.success(text)
}

function today(): string {
  const now = new Date()
  const two = (value: number): string => String(value).padStart(2, '0')
  return `${now.getFullYear()}-${two(now.getMonth() + 1)}-${two(now.getDate())}`
}
