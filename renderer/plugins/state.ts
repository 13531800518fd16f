import { atom, getDefaultStore } from 'jotai'
import { enabledPluginIds, openDraft, selectedPluginIds } from '../conversation'
import { conversationAtom, onConversationChange } from '../conversationList'

const { set } = getDefaultStore()

export interface OpenDialog {
  pluginId: string
  /** Opened by the composer's button, not by choosing the plugin. */
  isAgain: boolean
}

/** The dialog over the chat. */
export const openDialogAtom = conversationAtom<OpenDialog | null>(null)

/** The plugin that an address asked for; the chat may not be there yet. */
export const wishedPluginAtom = atom('')

/** The plugin that the next question goes to; empty for none. */
export const pluginInUseAtom = atom(
  (get) => String(get(selectedPluginIds)[0] ?? '') || (get(enabledPluginIds).split(',')[0] ?? ''),
)

/** What that plugin says of itself. */
export const pluginHintAtom = atom('')

/** Takes the plugin out of the open conversation's next question. */
export const unselectPlugin = (): void => openDraft().add({ plugins: undefined })

export const closeDialog = (dialog: OpenDialog): void =>
  // another one may have followed it
  set(openDialogAtom, (open) => (open === dialog ? null : open))

// whoever returns to an agent that was asked nothing finds its dialog again
onConversationChange(unselectPlugin)
