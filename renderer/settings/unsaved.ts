/** What is being written in the settings. Nothing of it is dropped without a question. */
import { useEffect } from 'react'
import { popups } from '../shell/popups'
import { useHold } from '../shell/useHold'

const unsaved = new Set<symbol>()

/** While it is true, sections aren't left without a question; for the window and the tab the host asks. */
export function useUnsaved(isChanged: boolean): void {
  useHold(isChanged)
  useEffect(() => {
    if (!isChanged) return
    const mark = Symbol()
    unsaved.add(mark)
    return () => void unsaved.delete(mark)
  }, [isChanged])
}

export const askToDrop = (drop: () => void): void =>
  void popups.modal.confirm({
    title: '放弃没有保存的更改？',
    centered: true,
    okText: '放弃',
    cancelText: '继续编辑',
    okButtonProps: { danger: true },
    focusable: { autoFocusButton: 'cancel' },
    onOk: drop,
  })

/** Leaves at once when there is nothing to lose. */
export const leaveUnsaved = (leave: () => void): void => (unsaved.size > 0 ? askToDrop(leave) : leave())
