import { readFileSync, renameSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { isDeepStrictEqual } from 'node:util'
import { logger } from '../log/logger'
import { makeFolder } from './makeFolder'
import { replaceFile } from './replaceFile'

type Listener = (value: unknown, previous: unknown) => void

/**
 * Key-value store kept in one JSON file, which is read at the first use. Keys are taken literally and values are
 * copied on the way in and out. A damaged file is set aside. What can't be written, such as on a full disk, holds until
 * the application ends, and is written with the next change that can be.
 */
export class JsonStore {
  /** Called whenever a change holds for this run only. */
  static onUnsaved = (): void => {}

  private loaded: Map<string, unknown> | undefined
  private readonly listeners = new Map<string, Set<Listener>>()
  /** The file must not be written over. */
  private isLocked = false
  private isUnsaved = false

  constructor(private readonly file: string) {}

  get(key: string): unknown {
    return structuredClone(this.data.get(key))
  }

  /** The value when it is text, else undefined. */
  getText(key: string): string | undefined {
    const value = this.data.get(key)
    return typeof value === 'string' ? value : undefined
  }

  has(key: string): boolean {
    return this.data.has(key)
  }

  /** Writes the file before it returns. A value that no file can hold is refused by an error. */
  set(key: string, value: unknown): void {
    // what the file can't hold must not live in memory until the next start either
    this.change(key, value === undefined ? undefined : (JSON.parse(JSON.stringify(value)) as unknown))
  }

  /** Answers whether the key existed. */
  delete(key: string): boolean {
    const existed = this.has(key)
    this.change(key, undefined)
    return existed
  }

  /** Calls the listener after each change of the key's value; the returned function ends that. */
  watch(key: string, listener: Listener): () => void {
    const listeners = this.listeners.get(key) ?? new Set()
    this.listeners.set(key, listeners.add(listener))
    return () => void listeners.delete(listener)
  }

  private get data(): Map<string, unknown> {
    return (this.loaded ??= this.load())
  }

  private change(key: string, value: unknown): void {
    const previous = this.data.get(key)
    if (isDeepStrictEqual(previous, value)) return
    const changed = new Map(this.data)
    if (value === undefined) changed.delete(key)
    else changed.set(key, value)
    this.save(changed)
    this.loaded = changed
    for (const listener of this.listeners.get(key) ?? []) {
      try {
        listener(structuredClone(value), structuredClone(previous))
      } catch (error) {
        logger.error(`[存储] ${key} 变更通知失败:`, error)
      }
    }
  }

  private save(data: Map<string, unknown>): void {
    if (this.isLocked) return JsonStore.onUnsaved()
    const text = JSON.stringify(Object.fromEntries(data), null, 2)
    try {
      makeFolder(dirname(this.file))
      writeFileSync(`${this.file}.tmp`, text, { flush: true, mode: 0o600 })
      replaceFile(`${this.file}.tmp`, this.file) // a crash leaves the old file or the new one, never half of one
      this.isUnsaved = false
    } catch (error) {
      if (!this.isUnsaved) logger.error(`[存储] 无法写入，更改仅在本次运行期间有效: ${String(error)}`)
      this.isUnsaved = true
      JsonStore.onUnsaved()
    }
  }

  private load(): Map<string, unknown> {
    try {
      const data: unknown = JSON.parse(readFileSync(this.file, 'utf8'))
      if (data !== null && typeof data === 'object' && !Array.isArray(data)) return new Map(Object.entries(data))
    } catch (error) {
      if (['ENOENT', 'ENOTDIR'].includes((error as NodeJS.ErrnoException).code ?? '')) return new Map()
    }
    this.setAside()
    return new Map()
  }

  private setAside(): void {
    const aside = `${this.file}.damaged-${Date.now()}`
    try {
      renameSync(this.file, aside)
      logger.error(`[存储] 文件已损坏，已另存为 ${aside}`)
    } catch (error) {
      this.isLocked = true // it may be sound
      logger.error('[存储] 文件无法读取，本次运行的更改不会保存:', error)
    }
  }
}
