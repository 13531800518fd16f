import type { DragEvent } from 'react'
import type { OutlineMaker } from './OutlineMaker'

const keep = (event: DragEvent): void => {
  if (!event.dataTransfer.types.includes('Files')) return
  event.preventDefault()
  event.stopPropagation()
}

/** Files that are dropped become references of the outline; else the desk would take them for a question. */
export const fileDrops = (maker: OutlineMaker) => ({
  onDragEnter: keep,
  onDragOver: keep,
  onDrop: (event: DragEvent): void => {
    keep(event)
    maker.addFiles([...event.dataTransfer.files])
  },
})
