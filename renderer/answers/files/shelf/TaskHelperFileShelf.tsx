/*
 * Shows a button with the number of files in the open task conversation; pressing it opens a
 * popover that hands the files to ShelfPanel. The container reads messages and artifacts from the
 * store and gathers them into entries, while the shelf below keeps only whether the popover is
 * open. Entries are gathered anew when messages or artifacts change, so the comparison passed to
 * memo decides by their raw data whether the shelf is drawn again.
 */
import { Popover } from 'antd'
import { isEqual } from 'lodash-es'
import { memo, useMemo, useRef, useState } from 'react'
import { useShallow } from 'zustand/shallow'
import { useTaskHelperStore } from '../../../conversation'
import { Icon } from '../../../shell/ui/marks/Icon'
import { collectConversationFiles, type TaskFileEntry } from '../fileEntries'
import { ShelfPanel } from './ShelfPanel'
import css from './shelf.module.css'

/** All files of the open task conversation. */
export function TaskHelperFileShelfContainer() {
  // The selector builds a new array at each call; useShallow compares the two members, so equal
  // ones don't cause a render.
  const [messages, artifacts] = useTaskHelperStore(useShallow((state) => [state.getMessages(), state.getArtifacts()]))
  const files = useMemo(() => collectConversationFiles(messages, artifacts), [messages, artifacts])
  return <TaskHelperFileShelf files={files} />
}

/** Floats over the upper right corner of what it stands in. Redraws only for other files: a running text has none. */
const TaskHelperFileShelf = memo(
  function TaskHelperFileShelf({ files }: { files: readonly TaskFileEntry[] }) {
    const [open, setOpen] = useState(false)
    const toggle = useRef<HTMLButtonElement>(null)
    // Stands after the hooks, which must run in the same order at every render.
    if (files.length === 0) return null
    const handleClose = (): void => {
      setOpen(false)
      // Without this, focus could be lost together with the closed panel.
      toggle.current?.focus({ preventScroll: true })
    }
    return (
      <div className={css.anchor}>
        <Popover
          open={open}
          onOpenChange={setOpen}
          trigger="click"
          placement="topRight"
          arrow={false}
          destroyOnHidden
          styles={{ container: { padding: 0 } }}
          content={<ShelfPanel files={files} onClose={handleClose} />}
        >
          <button
            ref={toggle}
            type="button"
            className={css.toggle}
            aria-label={open ? '收起全部文件' : '展开全部文件'}
            aria-expanded={open}
          >
            <Icon name="space" size={16} />
            任务文件 ({files.length})
          </button>
        </Popover>
      </div>
    )
  },
  (before, after) =>
    before.files.length === after.files.length &&
    before.files.every(({ raw }, index) => isEqual(raw, after.files[index]?.raw)),
)
