import { type Editor, Extension } from '@tiptap/core'
import type { InstanceContext } from '../records'

interface ContextStorage {
  get(): InstanceContext
  /** Merges: a nested record is replaced whole. */
  set(changes: Partial<InstanceContext>): void
}

declare module '@tiptap/core' {
  interface Storage {
    instanceContext: ContextStorage
  }
  interface EditorEvents {
    instanceContextUpdate: {
      oldState: InstanceContext
      newState: InstanceContext
      changes: Partial<InstanceContext>
    }
  }
}

/** Gives each editor the record that everything around it shares. */
export const instanceContext = Extension.create({
  name: 'instanceContext',
  onBeforeCreate() {
    const { editor } = this
    let context: InstanceContext = {}
    // the editor's storage is a copy of what `addStorage` returns: functions of a common state are put there
    Object.assign(editor.storage.instanceContext, {
      get: () => context,
      set: (changes) => {
        const oldState = context
        context = { ...oldState, ...changes }
        if (editor.isInitialized) editor.emit('instanceContextUpdate', { oldState, newState: context, changes })
      },
    } satisfies ContextStorage)
  },
})

export const contextOf = (editor: Editor): ContextStorage => editor.storage.instanceContext
