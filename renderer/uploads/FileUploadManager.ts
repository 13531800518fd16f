/*
 * Uploads start as soon as files are handed in, and a store of tasks shows how each one fares. The
 * tasks are listed first, then one run starts for each, with no limit on how many go at once. A
 * run writes progress, result or failure back by id, and removing a file aborts its run, which
 * then ends silently.
 */
import { createStore } from 'zustand/vanilla'
import { uploadFile } from './objectStore'

export interface FileUploadTask {
  id: string
  file: File
  /** Temporary, for showing the file. */
  preview: string
  status: 'uploading' | 'completed' | 'failed'
  /** Whole percent. */
  progress: number
  /** Where it lies, once it is stored. */
  url: string
}

/** The files of one dialog: they are stored while the user is still writing. */
export class FileUploadManager {
  readonly tasks = createStore<readonly FileUploadTask[]>()(() => [])
  private readonly ends = new Map<string, AbortController>()

  uploadFiles(files: readonly File[]): void {
    const added = files.map((file): FileUploadTask => ({
      id: crypto.randomUUID(),
      file,
      preview: URL.createObjectURL(file),
      status: 'uploading',
      progress: 0,
      url: '',
    }))
    // Listed before the runs start, because `change` only reaches tasks in the list. The `true`
    // replaces the state: zustand would otherwise merge the array into a plain object.
    this.tasks.setState((tasks) => [...tasks, ...added], true)
    for (const task of added) void this.run(task)
  }

  get isUploading(): boolean {
    return this.tasks.getState().some(({ status }) => status === 'uploading')
  }

  /** Of the files that are shown and stored. */
  getCompletedUrls(): string[] {
    return this.tasks.getState().flatMap(({ url }) => url || [])
  }

  removeFile(id: string): void {
    this.ends.get(id)?.abort('The file was removed')
    this.ends.delete(id)
    const gone = this.tasks.getState().find((task) => task.id === id)
    if (gone) URL.revokeObjectURL(gone.preview)
    this.tasks.setState((tasks) => tasks.filter((task) => task.id !== id), true)
  }

  reset(): void {
    // Walks the array as it was: each removal stores a new one, so no task is skipped.
    for (const { id } of this.tasks.getState()) this.removeFile(id)
  }

  private async run({ id, file }: FileUploadTask): Promise<void> {
    const end = new AbortController()
    this.ends.set(id, end)
    try {
      // A share of 0.5 shows as 50, and 1 as 99 until the address is there.
      const url = await uploadFile(file, {
        signal: end.signal,
        // the last percent is the store's answer
        onProgress: (share) => this.change(id, { progress: Math.floor(Math.min(share, 0.99) * 100) }),
      })
      this.change(id, { status: 'completed', progress: 100, url })
    } catch (error) {
      // The abort comes from `removeFile`, which takes the task away itself, so there is no
      // failure to show.
      if (end.signal.aborted) return
      console.warn('The file was not uploaded', error)
      this.change(id, { status: 'failed' })
    }
  }

  private change(id: string, fields: Partial<FileUploadTask>): void {
    this.tasks.setState((tasks) => tasks.map((task) => (task.id === id ? { ...task, ...fields } : task)), true)
  }
}
