/*
 * Shows a modal dialog in which one version is picked from a list, read with its changes marked,
 * and put back into the document. The list, the phase, the selection and the loaded record live in
 * the store of a `VersionHistory`, and the panel draws whatever that store holds. Selecting and
 * retrying go through the history, while restoring goes through the editor's article and closes
 * the dialog when it succeeds.
 */
import type { Editor } from '@tiptap/core'
import { Button } from 'antd'
import { type KeyboardEvent, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { useStore } from 'zustand'
import { handleAnswerClick, handleAnswerKey } from '../../../markdown'
import { useFocusReturn } from '../../../shell/ui/floating/useFocusReturn'
import { Icon } from '../../../shell/ui/marks/Icon'
import { LoadingRows } from '../../../shell/ui/page/LoadingRows'
import { StateNotice } from '../../../shell/ui/page/StateNotice'
import { editorMessage } from '../../service/editorMessage'
import { articleOf } from '../articleOf'
import { contextOf } from '../instanceContext'
import { VersionHistory } from './VersionHistory'
import { VersionList, type VersionListProps } from './VersionList'
import css from './versions.module.css'

function openHistory(editor: Editor): VersionHistory {
  const { services } = contextOf(editor).get()
  if (!services) throw new Error('The editor has no services')
  return new VersionHistory(articleOf(editor).state.fileId, services.apiFactory.getVersionService(), editor.schema)
}

interface PanelProps extends Pick<VersionListProps, 'toggledDays' | 'onToggle'> {
  editor: Editor
  onClose: () => void
}

/** All versions of the document over the whole window, with what the selected one changed. */
export function VersionHistoryPanel({ editor, onClose, ...list }: PanelProps) {
  // The function form makes one history for each mounting. A new one on every render would start
  // the loading effect again and drop the selection.
  const [history] = useState(() => openHistory(editor))
  const { phase, versions, selected, record, text, error } = useStore(history.store)
  const [isRestoring, setRestoring] = useState(false)
  const panel = useRef<HTMLDivElement>(null)
  useFocusReturn()
  useEffect(() => void history.load(), [history])
  // The panel is portaled into the body, so a modal that holds the editor is no ancestor of it and
  // can be made inert without disabling the panel. Focus moves out before that happens. The
  // cleanup has to lift `inert`, or the modal would stay unusable after closing.
  useLayoutEffect(() => {
    const behind = editor.view.dom.closest<HTMLElement>('[aria-modal]')
    panel.current?.focus()
    if (!behind) return
    behind.inert = true
    return () => void (behind.inert = false)
  }, [editor])

  const restore = async (): Promise<void> => {
    if (!record || !selected) return
    const { title = '', content = '', richContent } = record
    setRestoring(true)
    const { fileId } = history
    // Only an undefined title or content becomes an empty string. An empty `richContent` is left
    // out as a key, not passed as undefined.
    const isRestored = await articleOf(editor).restore({ fileId, title, content, ...(richContent && { richContent }) })
    setRestoring(false)
    if (isRestored) {
      editorMessage.success(`已还原至版本 ${selected.version}`)
      onClose()
    } else editorMessage.error({ content: '版本还原失败', key: 'restore' })
  }
  const handleKey = (event: KeyboardEvent): void => {
    if (event.key !== 'Escape') return
    // React events bubble through portals to the components around the button, so without this an
    // outer Escape handler would act on the same key.
    event.stopPropagation()
    onClose()
  }
  // With a selection it is that version that is asked for again, otherwise the whole list.
  const retry = (): void => void (selected ? history.select(selected) : history.load())
  return (
    <div
      ref={panel}
      className={css.panel}
      role="dialog"
      aria-modal="true"
      aria-label="历史记录"
      tabIndex={-1}
      onKeyDown={handleKey}
    >
      <section className={css.version}>
        <header>
          <Button type="text" icon={<Icon name="back" size={16} />} onClick={onClose}>
            返回文档
          </Button>
          {selected && (
            <Button
              icon={<Icon name="history" size={16} />}
              disabled={selected.isCurrent || !record}
              loading={isRestoring}
              onClick={() => void restore()}
            >
              还原此版本
            </Button>
          )}
        </header>
        <div className={css.content} tabIndex={0} aria-label="所选版本的内容" role="region">
          {phase === 'failed' && (
            <StateNotice
              kind="failed"
              title={selected ? '没能打开这个版本' : '没能读取历史记录'}
              advice={error}
              action={{ label: '重试', onClick: retry }}
            />
          )}
          {phase === 'shown' && !selected && <StateNotice kind="empty" title="请从右侧选择一个版本查看内容" />}
          {record && <h1>{record.title}</h1>}
          {phase === 'loading' && <LoadingRows label="加载中..." />}
          {phase === 'comparing' && <LoadingRows label="正在计算差异..." />}
          {text && <VersionText text={text} />}
        </div>
      </section>
      <VersionList
        {...list}
        versions={versions}
        phase={phase}
        selected={selected}
        onSelect={(item) => void history.select(item)}
      />
    </div>
  )
}

function VersionText({ text }: { text: DocumentFragment }) {
  const box = useRef<HTMLDivElement>(null)
  // Putting a fragment into the page empties it. The clone leaves the one in the store whole, so
  // that it can be drawn again.
  useLayoutEffect(() => box.current?.replaceChildren(text.cloneNode(true)), [text])
  return (
    <div
      ref={box}
      className={`zelv-vedrix markdown-body result-inner history-diff-content ${css.text}`}
      onClick={handleAnswerClick}
      onKeyDown={handleAnswerKey}
    />
  )
}
