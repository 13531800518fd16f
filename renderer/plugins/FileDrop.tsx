/*
 * Lets the user drop or choose files and shows those that the queue holds. Both ways end in
 * `take`, which hands the files to the caller's `onFiles` or else to the queue. The queue belongs
 * to the caller; this component subscribes to its list and keeps no files itself. A `renderFile`
 * that returns null or undefined leaves the usual tile in place.
 */
import { type DragEvent, type ReactNode, useState } from 'react'
import { useStore } from 'zustand'
import { Icon } from '../shell/ui/marks/Icon'
import { FileTile } from '../shell/ui/things/FileTile'
import { acceptOf, chooseFiles, type FileRules, type QueuedFile, tileStateOf, type UploadQueue } from '../uploads'
import css from './FileDrop.module.css'

interface FileDropProps<Stored> {
  queue: UploadQueue<Stored>
  rules: FileRules
  /** What is said when nothing is there yet, and afterwards; the second part is what one presses. */
  words: readonly [before: string, press: string, after?: string]
  /**
   * Falls back to `words`, so a caller with one wording gives it once.
   */
  wordsAgain?: readonly [before: string, press: string, after?: string]
  tips?: readonly string[]
  /** In place of `queue.add` or `queue.replace`. */
  onFiles?: (files: File[]) => void
  /** In place of the file's tile. */
  renderFile?: (file: QueuedFile<Stored>) => ReactNode
}

/** Takes files that are dropped or chosen. A list that holds one file exchanges it. */
export function FileDrop<Stored>(props: FileDropProps<Stored>) {
  const { queue, rules, words, wordsAgain = words, tips = [], renderFile } = props
  const files = useStore(queue.files)
  const [isOver, setOver] = useState(false)
  const isSingle = rules.count === 1
  const take = (chosen: File[]): void => {
    // Dropped text or a link brings no files. Neither `onFiles` nor the queue is called with an
    // empty list.
    if (chosen.length === 0) return
    if (props.onFiles) props.onFiles(chosen)
    else if (isSingle) queue.replace(chosen)
    else queue.add(chosen)
  }
  const handleDrop = (event: DragEvent): void => {
    // Otherwise the browser would open the dropped file itself. A drop arrives here only if
    // `dragover` is prevented too, which `DialogFrame` does when the event bubbles up to it.
    event.preventDefault()
    setOver(false)
    take([...event.dataTransfer.files])
  }
  // The chooser offers several files unless the rules allow just one. A drop has no such limit and
  // passes on everything it brought.
  const choose = async (): Promise<void> => take(await chooseFiles({ accept: acceptOf(rules), multiple: !isSingle }))
  const [before, press, after] = files.length > 0 ? wordsAgain : words
  return (
    <div
      className={css.drop}
      data-over={isOver}
      onDragOver={() => setOver(true)}
      onDragLeave={() => setOver(false)}
      onDrop={handleDrop}
    >
      {files.length === 0 && <Icon name="upload" size={28} />}
      {files.length > 0 && (
        <div className={css.files}>
          {files.map((file) => (
            <div key={file.id}>
              {renderFile?.(file) ?? (
                <FileTile
                  name={file.name}
                  size="上传完成"
                  state={tileStateOf(file)}
                  onRemove={() => queue.remove(file.id)}
                  onRetry={() => queue.retry(file.id)}
                />
              )}
            </div>
          ))}
        </div>
      )}
      <span>
        {before}
        <button type="button" className={css.choose} onClick={() => void choose()}>
          {press.trim()}
        </button>
        {after}
      </span>
      {tips.map((tip) => (
        <small key={tip}>{tip}</small>
      ))}
    </div>
  )
}
