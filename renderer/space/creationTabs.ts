import { create } from 'zustand'
import { eventBus } from '../shell/eventBus'

interface CreationTabs {
  /** Keys of the documents that are being written. None yet: the editor opens them. */
  tabs: readonly string[]
  activeKey: string
  closeAll: () => void
}

const none = { tabs: [], activeKey: '' }

export const useCreactionTab = create<CreationTabs>()((set) => ({ ...none, closeAll: () => set(none) }))

eventBus.on('creationCloseAll', () => useCreactionTab.getState().closeAll())
