import { writeFile } from 'node:fs/promises'
import type { ChangedText, TypedText } from '../../shared/channels/typedTexts'
import { applyChange } from '../../shared/textChange'
import { logger } from '../log/logger'
import { JsonStore } from '../store/jsonStore'
import { replaceFile } from '../store/replaceFile'
import { soundRecords } from '../../shared/soundRecords'

type IsGone = (text: TypedText) => boolean

/** The texts of a page. It may go on telling of those that were forgotten, until it asks for its texts anew. */
interface Held {
  texts: TypedText[]
  forgotten: IsGone[]
}

const remaining = ({ texts, forgotten }: Held): TypedText[] =>
  texts.filter((text) => !forgotten.some((isGone) => isGone(text)))

/**
 * The typed texts of all desks, kept in one file. Each text belongs to one page at a time, which is named by its id;
 * those of a page that has ended, or of an earlier start, wait for the next page that asks.
 */
export class TypedTexts {
  private readonly held = new Map<number, Held>()
  private left: TypedText[]
  private saving = Promise.resolve()
  private isSaveWaiting = false

  constructor(private readonly file: string) {
    const fields = { room: 'string', place: 'string', text: 'string' } as const
    this.left = soundRecords<TypedText>(new JsonStore(file).get('texts'), fields)
  }

  isHolder(pageId: number): boolean {
    return this.held.has(pageId)
  }

  take(pageId: number): TypedText[] {
    const texts = [...this.left.splice(0), ...this.textsOf(pageId)]
    this.held.set(pageId, { texts, forgotten: [] })
    return texts
  }

  /** A late message of a page that was released is dropped: another page may have its texts by now. */
  keep(pageId: number, room: string, changes: ChangedText[]): void {
    const held = this.held.get(pageId)
    if (!held) return
    const former = held.texts.filter((text) => text.room === room)
    const texts = changes.map(({ place, change }, index) => ({
      room,
      place,
      text: applyChange(former[index]?.text ?? '', change),
    }))
    held.texts = [...held.texts.filter((text) => text.room !== room), ...texts]
    this.saveSoon()
  }

  /** For what was deleted, with all that was typed there. */
  forget(isGone: IsGone): void {
    this.left = this.left.filter((text) => !isGone(text))
    for (const { forgotten } of this.held.values()) forgotten.push(isGone)
    this.saveSoon()
  }

  release(pageId: number): void {
    this.left.push(...this.textsOf(pageId))
    this.held.delete(pageId)
  }

  /** Resolves when all that was kept so far is on the disk. */
  whenSaved(): Promise<void> {
    return this.saving
  }

  private textsOf(pageId: number): TypedText[] {
    const held = this.held.get(pageId)
    return held ? remaining(held) : []
  }

  private saveSoon(): void {
    if (this.isSaveWaiting) return
    this.isSaveWaiting = true
    this.saving = this.saving.then(() => this.save())
  }

  /** Other than `JsonStore` it doesn't make the host wait for the disk: the user is typing, and every key passes the host. */
  private async save(): Promise<void> {
    this.isSaveWaiting = false
    const texts = [...this.left, ...[...this.held.values()].flatMap(remaining)]
    try {
      await writeFile(`${this.file}.tmp`, JSON.stringify({ texts }), { flush: true, mode: 0o600 })
      replaceFile(`${this.file}.tmp`, this.file)
    } catch (error) {
      logger.error(`[存储] 未发送的内容无法写入: ${String(error)}`)
      JsonStore.onUnsaved()
    }
  }
}
