import { useMemo, useSyncExternalStore } from 'react'
import type { EditorChat, EditorChatState } from './EditorChat'

/** The conversation as it is drawn: at most once a frame, however fast an answer comes. */
export function useChatState<T>({ store }: EditorChat, read: (state: EditorChatState) => T): T {
  const subscribe = useMemo(() => oncePerFrame(store.subscribe), [store])
  return useSyncExternalStore(subscribe, () => read(store.getState()))
}

const oncePerFrame = (subscribe: EditorChat['store']['subscribe']) => (draw: () => void) => {
  let frame = 0
  const end = subscribe(() => {
    frame ||= requestAnimationFrame(() => {
      frame = 0
      draw()
    })
  })
  return () => {
    cancelAnimationFrame(frame)
    end()
  }
}
