/*
 * Connects React to an editor: a component gives a read function and is redrawn when its result
 * changes. Transactions, focus, blur and context updates each trigger a new read.
 */
import type { Editor } from '@tiptap/core'
import { useCallback, useRef, useSyncExternalStore } from 'react'
import type { InstanceContext } from '../records'
import { contextOf } from './instanceContext'

/** Something read from an editor, kept current. Draws only when it changes; records are compared by their fields. */
export function useEditorValue<Value>(editor: Editor, read: (editor: Editor) => Value): Value {
  // React needs the same reference for an unchanged value; a fresh object at every read would make
  // it redraw without end.
  const last = useRef<Value>(undefined)
  const subscribe = useCallback(
    (tell: () => void) => {
      editor.on('transaction', tell)
      editor.on('focus', tell)
      editor.on('blur', tell)
      editor.on('instanceContextUpdate', tell)
      return () => {
        editor.off('transaction', tell)
        editor.off('focus', tell)
        editor.off('blur', tell)
        editor.off('instanceContextUpdate', tell)
      }
    },
    [editor],
  )
  return useSyncExternalStore(subscribe, () => {
    // A destroyed editor isn't read any more; its last value stays.
    if (editor.isDestroyed) return last.current!
    const value = read(editor)
    if (!isSame(last.current, value)) last.current = value
    return last.current!
  })
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype

function isSame(a: unknown, b: unknown): boolean {
  // Only plain objects are compared by field, one level deep. Arrays go by identity, so a read
  // function must not build a new one each time.
  if (!isRecord(a) || !isRecord(b)) return Object.is(a, b)
  const keys = Object.keys(b)
  return keys.length === Object.keys(a).length && keys.every((key) => Object.is(a[key], b[key]))
}

export const useInstanceContext = (editor: Editor): InstanceContext =>
  useEditorValue(editor, () => contextOf(editor).get())
