/*
 * Draws a column of thumbnail buttons and keeps the pressed one visible. It scrolls its own box
 * instead of using `scrollIntoView`, so nothing around it moves.
 */
import { useEffect, useRef } from 'react'
import type { TaskFileEntry } from '../fileEntries'
import css from './gallery.module.css'
import { isAvailable } from './galleryFiles'
import { scrolling } from './scrolling'
import { Thumbnail } from './Thumbnail'

interface ImageSelectorProps {
  files: readonly TaskFileEntry[]
  activeFile: TaskFileEntry
  onActivate: (file: TaskFileEntry) => void
}

/** Small pictures, one below the other. */
export function ImageSelector({ files, activeFile, onActivate }: ImageSelectorProps) {
  const list = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const box = list.current!
    // The pressed button is found by its attribute, so `aria-pressed` below is needed for
    // scrolling as well.
    const button = box.querySelector<HTMLElement>('[aria-pressed="true"]')
    if (!button) return
    // A button at 300 with height 80, in a box 200 high scrolled to 100, ends at 380, below the
    // visible 300; the box scrolls to 380 - 200 = 180.
    const [top, bottom] = [button.offsetTop, button.offsetTop + button.offsetHeight]
    if (top < box.scrollTop) box.scrollTo({ top, behavior: scrolling() })
    else if (bottom > box.scrollTop + box.clientHeight)
      box.scrollTo({ top: bottom - box.clientHeight, behavior: scrolling() })
  }, [activeFile.id])
  return (
    <div ref={list} className={css.selector}>
      {files.map((file) => (
        <button
          key={file.id}
          type="button"
          className={css.thumbnail}
          aria-label={`切换 ${file.name}`}
          aria-pressed={file === activeFile}
          disabled={!isAvailable(file)}
          onClick={() => onActivate(file)}
        >
          <Thumbnail file={file} />
        </button>
      ))}
    </div>
  )
}
