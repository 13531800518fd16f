import { createStore } from 'zustand'
import type { Id } from '../../../../shared/service/endpoint'
import { type CollectionNote, notes as calls } from '../../../../shared/service/notes'
import { onConversationChange, placeOf } from '../../../conversationList'
import { call } from '../../../shell/api/call'
import { bringBack, KeptTexts, type PlacedText } from '../../../shell/state/textsAcrossReloads'

const FIELDS = ['title', 'description', 'content'] as const
export type NoteField = (typeof FIELDS)[number]
type Edits = Readonly<Record<string, Partial<Record<NoteField, string>>>>
type OnStored = (id: string, field: NoteField, text: string) => void

/** A field as it outlives its page. */
interface KeptField {
  text: string
  /** What the service had. */
  basedOn: string
}

/** What the service keeps in place of an empty content, since it takes none. */
export const NO_CONTENT: CollectionNote['content'] = '请输入笔记内容'

/** What was typed in notes and isn't stored yet. A save may outlive its panel, and a text its page. */
class UnsavedNotes {
  /** By note. */
  readonly edits = createStore<Edits>(() => ({}))
  /** As the service gave them. */
  private readonly ids = new Map<string, Id>()
  private readonly saving = new Map<string, Promise<void>>()
  private readonly listeners = new Set<OnStored>()
  /** By note and field. The place is that of the account that has typed. */
  private readonly origins = new Map<string, { place: string; basedOn: string }>()
  private readonly kept = new KeptTexts('notes', () => this.forReload)

  constructor() {
    this.edits.subscribe(() => this.kept.writeSoon())
  }

  onStored(callback: OnStored): () => void {
    this.listeners.add(callback)
    return () => void this.listeners.delete(callback)
  }

  /** @param basedOn what the service has */
  write(id: Id, field: NoteField, text: string, basedOn: string): void {
    const key = `${id}/${field}`
    this.ids.set(String(id), id)
    this.origins.set(key, { place: placeOf(key), basedOn })
    this.edits.setState((edits) => ({ [id]: { ...edits[id], [field]: text } }))
  }

  /** What an earlier page has left of the note is unsaved again, unless the note was changed since. */
  bringBack(note: { id: Id } & Record<NoteField, string>): void {
    for (const field of FIELDS) {
      const restore = (kept: string): void => {
        const { text, basedOn } = JSON.parse(kept) as KeptField
        if (basedOn === note[field]) this.write(note.id, field, text, basedOn)
      }
      bringBack(restore, this.kept.take(placeOf(`${note.id}/${field}`)))
    }
  }

  /** The note is gone. */
  drop(id: Id): void {
    this.edits.setState((edits) => without(edits, id), true)
  }

  /** Another account has signed in. What waits is there again when its own one returns. */
  clear(): void {
    for (const [place, text] of this.forReload) this.kept.putBack(place, text)
    this.edits.setState({}, true)
  }

  /**
   * Stores a text; what can't be stored stays. One request at a time for each field, so that the last text wins.
   * @param before what the service has, as far as that is known
   */
  async save(id: string, field: NoteField, before?: string): Promise<void> {
    const key = `${id}/${field}`
    const isStored = before !== undefined && before === this.edits.getState()[id]?.[field]
    if (isStored && !this.saving.has(key)) return this.forget(id, field)
    const saving = this.saving.get(key) ?? this.send(id, field).finally(() => this.saving.delete(key))
    this.saving.set(key, saving)
    return saving
  }

  private get forReload(): PlacedText[] {
    return Object.entries(this.edits.getState()).flatMap(([id, texts]) =>
      Object.entries(texts).map(([field, text]): PlacedText => {
        const { place, basedOn } = this.origins.get(`${id}/${field}`)!
        return [place, JSON.stringify({ text, basedOn } satisfies KeptField)]
      }),
    )
  }

  private async send(id: string, field: NoteField): Promise<void> {
    const typed = (): string | undefined => this.edits.getState()[id]?.[field]
    for (let text = typed(), stored; text !== undefined && text !== stored; text = typed()) {
      const sent = field === 'content' ? text || NO_CONTENT : text
      await call(calls.update, {
        body: { noteId: this.ids.get(id) ?? id, [field]: sent },
        mustAnswer: true,
        keepalive: true,
      })
      stored = text
      this.origins.get(`${id}/${field}`)!.basedOn = text
      this.kept.writeAtOnce()
      for (const listener of this.listeners) listener(id, field, text)
    }
    this.forget(id, field)
  }

  private forget(id: string, field: NoteField): void {
    this.edits.setState((edits) => {
      const { [field]: _stored, ...others } = edits[id] ?? {}
      return Object.keys(others).length > 0 ? { ...edits, [id]: others } : without(edits, id)
    }, true)
  }
}

const without = (edits: Edits, id: Id): Edits =>
  Object.fromEntries(Object.entries(edits).filter(([known]) => known !== String(id)))

export const unsavedNotes = new UnsavedNotes()
onConversationChange(({ newSession }) => {
  if (newSession) unsavedNotes.clear()
})
