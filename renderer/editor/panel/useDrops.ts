import { type RefObject, useEffect, useEffectEvent, useState } from 'react'

/**
 * Takes files that are dropped anywhere on an element. Answers whether some are held over it. The listeners are the
 * browser's own, since the editor keeps such events from the page around it.
 */
export function useDrops(area: RefObject<HTMLElement | null>, onFiles: (files: File[]) => void): boolean {
  const [isOver, setOver] = useState(false)
  const handleDrag = useEffectEvent((event: DragEvent) => {
    if (!event.dataTransfer?.types.includes('Files')) return
    const isLeaving = event.type === 'dragleave' && !isWithin(area.current, event.relatedTarget)
    setOver(event.type !== 'drop' && !isLeaving)
    if (event.type !== 'drop') return
    event.preventDefault()
    onFiles([...event.dataTransfer.files])
  })
  useEffect(() => {
    const listening = new AbortController()
    for (const name of ['dragenter', 'dragleave', 'drop'] as const)
      area.current?.addEventListener(name, (event) => handleDrag(event), { signal: listening.signal })
    return () => listening.abort()
  }, [area])
  return isOver
}

const isWithin = (area: HTMLElement | null, target: EventTarget | null): boolean =>
  target instanceof Node && Boolean(area?.contains(target))
