/*
 * Adds a message to the page and removes it after eight seconds.
 */
import { element } from './element'

const MILLISECONDS = 8000

export function showNotice(content: Node | string): void {
  const toast = element('p', { className: 'toast' }, [content])
  document.body.append(toast)
  setTimeout(() => toast.remove(), MILLISECONDS)
}
