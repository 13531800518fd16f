import { Extension } from '@tiptap/core'
import { Plugin, PluginKey } from '@tiptap/pm/state'

interface Options {
  onOpenChat?: (text: string) => void
  enableChatShortcut: boolean
  /** Parts joined by "-", the key last. */
  chatShortcut: string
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
  addOptions: () => ({ enableChatShortcut: true, chatShortcut: isMac ? 'Cmd-l' : 'Ctrl-l' }),
  addProseMirrorPlugins() {
    const { editor, options } = this
    return [
      new Plugin({
        key: new PluginKey('aiShortcuts'),
        props: {
          handleKeyDown({ state: { doc, selection } }, event) {
            const { onOpenChat, enableChatShortcut, chatShortcut } = options
            if (!onOpenChat || !enableChatShortcut || !chatShortcut || !matches(event, chatShortcut)) return false
            const text = doc.textBetween(selection.from, selection.to, ' ')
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
