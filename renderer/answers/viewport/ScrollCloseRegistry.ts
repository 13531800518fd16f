import { useEffect, useEffectEvent } from 'react'

const open = new Set<() => void>()

/** Menus that close as soon as the conversation scrolls away under them. */
export const ScrollCloseRegistry = {
  register(close: () => void): () => void {
    open.add(close)
    return () => void open.delete(close)
  },
  closeAll(): void {
    for (const close of open) close()
  },
}

export function useCloseOnScroll(isOpen: boolean, onClose: () => void): void {
  const close = useEffectEvent(onClose)
  useEffect(() => (isOpen ? ScrollCloseRegistry.register(() => close()) : undefined), [isOpen])
}
