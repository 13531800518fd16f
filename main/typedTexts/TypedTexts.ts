import { writeFile } from 'node:fs/promises'
import type { ChangedText, TypedText } from '../../shared/channels/typedTexts'
import { applyChange } from '../../shared/textChange'
import { logger } from '../log/logger'
import { JsonStore } from '../store/jsonStore'
import { replaceFile } from '../store/replaceFile'

/**
 * The typed texts of all desks, kept in one file. Each text belongs to one page at a time, which is named by its id;
 * those of a page that has ended, or of an earlier start, wait for the next page that asks.
 */
export class TypedTexts {
  private readonly held = new Map<number, TypedText[]>()
  private left: TypedText[]
  private saving = Promise.resolve()
  private isSaveWaiting = false

  constructor(private readonly file: string) {
    const stored = new JsonStore(file).get('texts')
    this.left = Array.isArray(stored) ? (stored as TypedText[]) : []
  }

  isHolder(pageId: number): boolean {
    return this.held.has(pageId)
  }

  take(pageId: number): TypedText[] {
    const texts = [...this.left.splice(0), ...(this.held.get(pageId) ?? [])]
    this.held.set(pageId, texts)
    return texts
  }

  /** A late message of a page that was released is dropped: another page may have its texts by now. */
  keep(pageId: number, room: string, changes: ChangedText[]): void {
    const held = this.held.get(pageId)
    if (!held) return
    const former = held.filter((text) => text.room === room)
    const texts = changes.map(({ place, change }, index) => ({
      room,
      place,
      text: applyChange(former[index]?.text ?? '', change),
    }))
    this.held.set(pageId, [...held.filter((text) => text.room !== room), ...texts])
    if (this.isSaveWaiting) return
    this.isSaveWaiting = true
    this.saving = this.saving.then(() => this.save())
  }

  release(pageId: number): void {
    this.left.push(...(this.held.get(pageId) ?? []))
    this.held.delete(pageId)
  }

  /** Resolves when all that was kept so far is on the disk. */
  whenSaved(): Promise<void> {
    return this.saving
  }

  /** Other than `JsonStore` it doesn't make the host wait for the disk: the user is typing, and every key passes the host. */
  private async save(): Promise<void> {
    this.isSaveWaiting = false
    const texts = [this.left, ...this.held.values()].flat()
    try {
      await writeFile(`${this.file}.tmp`, JSON.stringify({ texts }), { flush: true, mode: 0o600 })
      replaceFile(`${this.file}.tmp`, this.file)
    } catch (error) {
      logger.error(`[存储] 未发送的内容无法写入: ${String(error)}`)
      JsonStore.onUnsaved()
    }
  }
}
