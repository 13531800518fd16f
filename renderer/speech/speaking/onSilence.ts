import { eventBus } from '../../shell/eventBus'
import { onPush } from '../../shell/host'

/** Calls when nothing of this page shall be heard any more: something else speaks or listens, or nobody sees the page. */
export function onSilence(callback: () => void): () => void {
  const silence = (): void => callback()
  window.addEventListener('workbench-surface-hidden', silence)
  const ends = [
    onPush('speech:stop', silence),
    eventBus.on('stopAudio', silence),
    () => window.removeEventListener('workbench-surface-hidden', silence),
  ]
  return () => {
    for (const end of ends) end()
  }
}
