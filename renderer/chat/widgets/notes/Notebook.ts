import { createStore } from 'zustand'
import type { Id } from '../../../../shared/service/endpoint'
import { type CollectionNote, notes as calls } from '../../../../shared/service/notes'
import { onConversationChange } from '../../../conversationList'
import { isCancelled } from '../../../shell/api'
import { call } from '../../../shell/api/call'
import { popups } from '../../../shell/popups'
import { tellFailure } from '../../../shell/tellFailure'

export type NoteField = 'title' | 'description' | 'content'
export type Note = Pick<CollectionNote, 'id' | NoteField> & { date: string }

const PAGE = 20
const FAILED = '请求出错'
/** What the service keeps in place of an empty content, since it takes none. */
const NO_CONTENT = '请输入笔记内容'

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
  /** What was typed and isn't stored yet, by note. */
  edits: Edits
}
type Edits = Readonly<Record<string, Partial<Record<NoteField, string>>>>

/** What couldn't be stored waits here for the next time the notes are opened. */
let unsaved: Edits = {}
onConversationChange(({ newSession }) => {
  if (newSession) unsaved = {}
})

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
    edits: unsaved,
  }))
  private keyword = ''
  private readonly saving = new Map<string, Promise<void>>()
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
      edits: without(state.edits, id),
    }))
    tell('删除成功！')
  }

  write(id: Id, field: NoteField, text: string): void {
    this.store.setState(({ edits }) => ({ edits: { ...edits, [id]: { ...edits[id], [field]: text } } }))
  }

  /** Stores whatever was typed. What can't be stored stays, and is tried again when the user leaves a field the next time. */
  async saveAll(): Promise<void> {
    const fields = Object.entries(this.state.edits).flatMap(([id, texts]) =>
      (Object.keys(texts) as NoteField[]).map((field) => ({ id, field })),
    )
    await Promise.all(fields.map(({ id, field }) => this.save(id, field)))
    unsaved = this.state.edits
  }

  /** One request at a time for each field, so that the last text wins. */
  private save(id: string, field: NoteField): Promise<void> {
    const key = `${id}/${field}`
    const saving =
      this.saving.get(key) ??
      this.send(id, field)
        .catch((error: unknown) => tellFailure(error, FAILED))
        .finally(() => this.saving.delete(key))
    this.saving.set(key, saving)
    return saving
  }

  private async send(id: string, field: NoteField): Promise<void> {
    for (;;) {
      const { edits, notes, found } = this.state
      const text = edits[id]?.[field]
      const note = [...notes, ...(found ?? [])].find((known) => String(known.id) === id)
      if (text === undefined) return
      if (note?.[field] === text) return this.forget(id, field)
      const sent = field === 'content' ? text || NO_CONTENT : text
      await call(calls.update, { body: { noteId: note?.id ?? id, [field]: sent }, mustAnswer: true, keepalive: true })
      const change = (list: readonly Note[]): Note[] =>
        list.map((known) => (String(known.id) === id ? { ...known, [field]: text } : known))
      this.store.setState((state) => ({ notes: change(state.notes), found: state.found && change(state.found) }))
      if (!note) return this.forget(id, field)
      tell('笔记更新成功！')
    }
  }

  private forget(id: string, field: NoteField): void {
    this.store.setState(({ edits }) => {
      const { [field]: _stored, ...others } = edits[id] ?? {}
      return { edits: Object.keys(others).length > 0 ? { ...edits, [id]: others } : without(edits, id) }
    })
  }
}

let endWord = (): void => {}
/** One word at a time: several fields may be stored at once. */
function tell(text: string): void {
  endWord()
  endWord = popups.message.success(text)
}

const without = (edits: Edits, id: Id): Edits =>
  Object.fromEntries(Object.entries(edits).filter(([known]) => known !== String(id)))

function today(): string {
  const now = new Date()
  const two = (value: number): string => String(value).padStart(2, '0')
  return `${now.getFullYear()}-${two(now.getMonth() + 1)}-${two(now.getDate())}`
}
