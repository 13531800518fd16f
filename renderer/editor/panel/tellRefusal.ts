import { editorMessage } from '../service/editorMessage'

/** Says why something doesn't happen, once however often it is tried. */
export function tellRefusal(reason: string | null): void {
  if (reason) editorMessage.warning({ content: reason, key: reason })
}
