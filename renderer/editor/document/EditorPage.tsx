/*
 * Builds the writing page around one editor and the article that is open in it. The outer
 * component passes the caller's context to the editor and opens the file named there; the inner
 * one follows the article's phase and shows rows while loading, a notice with a retry on failure,
 * or the header. The text itself stays mounted in all phases and is merely hidden on failure, so
 * the editor's DOM node keeps its place. Saving, undo keys and dropped files are attached by
 * effects.
 */
import type { Editor } from '@tiptap/core'
import { useEffect, useRef } from 'react'
import { useStore } from 'zustand'
import { LoadingRows } from '../../shell/ui/page/LoadingRows'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import type { EditorBaseParam } from '../records'
import '../../markdown/answer.css'
import { EditorAIProvider } from './ai/EditorAIProvider'
import { focusOn } from './cursor'
import { EditorBody } from './EditorBody'
import { EditorHeader } from './EditorHeader'
import css from './EditorPage.module.css'
import { followUndoKeys } from './followUndoKeys'
import { takeDrops } from './files/takeDrops'
import { UploadList } from './files/UploadList'
import { contextOf } from './instanceContext'
import type { OpenArticle } from './OpenArticle'
import { startSaving } from './startSaving'
import './text.css'
import { EditorTopBar } from './toolbar/EditorTopBar'
import { useEditorValue } from './useEditorValue'
import { type DocumentEditorOptions, useDocumentEditor } from './useDocumentEditor'

interface EditorPageProps extends DocumentEditorOptions {
  className?: string
  /** Its `fileId` is the document to show. */
  instanceContext?: { baseParam?: EditorBaseParam & { fileId?: string } }
}

/** The document half of the writing editor. */
export function EditorPage({ className = '', instanceContext, ...options }: EditorPageProps) {
  const { editor, article } = useDocumentEditor(options)
  const baseParam = instanceContext?.baseParam
  const page = useRef<HTMLElement>(null)
  // What takeDrops returns is the effect's cleanup, so it lets go of the page when the editor
  // changes.
  useEffect(() => takeDrops(page.current!, editor), [editor])
  const fileId = baseParam?.fileId
  // Stands before the effect that opens the file: effects run in order, so the conversation is in
  // the context when opening starts.
  useEffect(() => {
    if (!baseParam) return
    const { fileId: _shown, ...conversation } = baseParam // the article says itself which one it is
    contextOf(editor).set(conversation)
  }, [editor, baseParam])
  // Depends on the id and not on baseParam, so a new object with the same id doesn't open the
  // document a second time.
  useEffect(() => {
    if (fileId) void article.open(fileId)
  }, [article, fileId])
  return (
    <section ref={page} className={`${css.page} ${className}`} aria-label="文档">
      <EditorAIProvider value={options.aiConfig?.rewrite}>
        <OpenedPage editor={editor} article={article} />
      </EditorAIProvider>
    </section>
  )
}

export const EditorLoadingView = () => <LoadingRows label="加载编辑器..." />

function OpenedPage({ editor, article }: { editor: Editor; article: OpenArticle }) {
  const phase = useStore(article.store, (state) => state.phase)
  // One block without children counts as empty, which is what a single blank paragraph is. A title
  // alone doesn't change this.
  const isEmpty = useEditorValue(
    editor,
    ({ state: { doc } }) => doc.childCount === 1 && doc.firstChild!.childCount === 0,
  )
  // Both this and the next effect return their cleanup, so a change of editor stops the old
  // listeners before new ones start.
  useEffect(() => startSaving(article, editor), [article, editor])
  useEffect(() => followUndoKeys(editor), [editor])
  useEffect(() => {
    // who is typing elsewhere goes on there
    if (phase === 'open' && document.activeElement === document.body) focusOn(editor)
  }, [editor, phase])
  // If text is already there while loading, it stays in view without rows over it.
  const isAwaited = phase === 'loading' && isEmpty
  return (
    <>
      <EditorTopBar editor={editor} buttonSize="xs" />
      <div id="zelv-editor-body" className={`${css.body} ${isAwaited ? css.loading : ''}`}>
        {phase === 'failed' ? (
          <StateNotice
            kind="failed"
            title="没能打开文档"
            advice="文档没有改变，稍后可以再试"
            action={{ label: '重试', onClick: () => void article.retry() }}
          />
        ) : (
          <>
            <EditorHeader editor={editor} />
            {isAwaited && <LoadingRows label="正在打开文档" />}
          </>
        )}
        <div hidden={phase === 'failed'}>
          <EditorBody editor={editor} />
        </div>
      </div>
      <UploadList editor={editor} />
    </>
  )
}
