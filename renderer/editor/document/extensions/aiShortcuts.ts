import { type Editor, Extension } from '@tiptap/core'
import { Plugin, PluginKey } from '@tiptap/pm/state'
import { getSelectedText } from '../edits'

interface Options {
  /** Parts joined by "-", the key last. */
  chatShortcut: string
}

declare module '@tiptap/core' {
  interface Storage {
    /** Absent: there is no assistant, and the key does what it does elsewhere. */
    aiShortcuts: { onOpenChat?: (text: string) => void }
  }
}

const isMac = /Mac|iPod|iPhone|iPad/.test(navigator.platform)

function matches(event: KeyboardEvent, shortcut: string): boolean {
  const parts = shortcut.toLowerCase().split('-')
  const held: Record<string, boolean> = {
    ctrl: event.ctrlKey,
    cmd: event.metaKey,
    meta: event.metaKey,
    alt: event.altKey,
    shift: event.shiftKey,
  }
  return event.key.toLowerCase() === parts.pop() && parts.every((part) => held[part] ?? true)
}

/** A key that takes the selected text to the assistant. */
export const aiShortcuts = Extension.create<Options>({
  name: 'aiShortcuts',
  addOptions: () => ({ chatShortcut: isMac ? 'Cmd-l' : 'Ctrl-l' }),
  addProseMirrorPlugins() {
    const { editor, options } = this
    return [
      new Plugin({
        key: new PluginKey('aiShortcuts'),
        props: {
          handleKeyDown(_view, event) {
            const { onOpenChat } = editor.storage.aiShortcuts
            if (!onOpenChat || !matches(event, options.chatShortcut)) return false
            const text = getSelectedText(editor, ' ') ?? ''
            if (text) editor.commands.setTextSelectionHighlight()
            // the key must be over before the focus moves
            setTimeout(() => onOpenChat(text))
            return true
          },
        },
      }),
    ]
  },
})

export function setChatOpener(editor: Editor, onOpenChat?: (text: string) => void): void {
  editor.storage.aiShortcuts.onOpenChat = onOpenChat
}
