/*
 * Builds the writing editor: the assistant's chat panel and the document column, which share one
 * set of services, one chat, one draft and one rewrite coordinator through a context. They are
 * made at the first render, loaded and perhaps given a first prompt once mounted, and disposed of
 * when the editor goes. The document's editor arrives later through handleCreate, which connects
 * it with the chat and the rewrites.
 */
import type { Editor } from '@tiptap/core'
import { useEffect, useEffectEvent, useMemo, useState } from 'react'
import { isResumeScene } from '../document/ai/actions'
import { articleOf } from '../document/articleOf'
import { getFullContent, noteQuestion } from '../document/edits'
import { contextOf } from '../document/instanceContext'
import type { EditorAction, EditorBaseParam } from '../records'
import { createVedrixServices, destroyServices } from '../service/createVedrixServices'
import css from './AIEditor.module.css'
import { ChatPanel } from './ChatPanel'
import { DocumentColumn } from './DocumentColumn'
import { createActionHandler, createAIConfig } from './documentActions'
import { EditorChat } from './EditorChat'
import { QuestionDraft } from './input/QuestionDraft'
import { findEditorFileId } from './messageList'
import { MultiModelRewriteCoordinator } from './rewrites/MultiModelRewriteCoordinator'
import { createTextRequests } from './textRequests'
import { AIEditorContext } from './useAIEditor'

export interface AIEditorProps {
  businessId: number
  /** The conversation that the editor works for. */
  baseParam: EditorBaseParam
  onAction?: EditorAction
  /** The editor goes, and the prompt has brought no document from which it could be opened again. */
  onUnwritten?: () => void
  className?: string
}

/** The writing editor: the assistant, and beside it the document. */
export function AIEditor({ businessId, baseParam, onAction, onUnwritten, className = '' }: AIEditorProps) {
  const [editor, setEditor] = useState<Editor | null>(null)
  const isResume = isResumeScene(baseParam.sceneType)
  // The initializer runs once for a mounted editor, so a later change of businessId or baseParam
  // makes no new chat. The order matters: the chat needs the services, and the draft and the
  // rewrites need both.
  const [{ services, chat, draft, rewrites, texts }] = useState(() => {
    const made = createVedrixServices({ businessId, baseParam })
    const begun = new EditorChat({ chatId: baseParam.chatId, sid: baseParam.sid, service: made.chatApiService })
    const hint = isResume ? '需要帮助你完成什么任务呢？' : '输入消息...'
    return {
      services: made,
      chat: begun,
      draft: new QuestionDraft({ chat: begun, services: made, hint }),
      rewrites: new MultiModelRewriteCoordinator({ chat: begun, services: made }),
      texts: createTextRequests(made, begun.chatId),
    }
  })
  const tellUnwritten = useEffectEvent(() => onUnwritten?.())
  useEffect(() => {
    void chat.load()
    if (baseParam.prompt) {
      // The result is the reason of a refusal, or null. A refused prompt goes into the draft,
      // where the user finds it again.
      const refusal = chat.ask({ text: baseParam.prompt, capabilities: ['writing', 'analysis'] })
      if (refusal) draft.write(baseParam.prompt)
    }
    return () => {
      // The messages are looked at before the chat is disposed of. The services go last, since the
      // chat, the draft and the rewrites were built on them.
      if (baseParam.prompt && !findEditorFileId(chat.state.messages)) tellUnwritten()
      chat.dispose()
      draft.dispose()
      rewrites.dispose()
      destroyServices(services)
    }
  }, [chat, draft, rewrites, services, baseParam.prompt])

  const assistant = useMemo(() => ({ chat, draft, rewrites, onAction }), [chat, draft, rewrites, onAction])
  const aiConfig = useMemo(() => createAIConfig(assistant), [assistant])
  // Joins the two sides: the document's context gets the services and the handler of its actions,
  // while the chat gets the article to write into, a way to read the full text, and one to note
  // what a question is about.
  const handleCreate = (created: Editor): void => {
    contextOf(created).set({ ...baseParam, services, onAction: createActionHandler(assistant) })
    chat.writeInto(
      articleOf(created),
      () => getFullContent(created),
      (isAbout) => noteQuestion(created, isAbout),
    )
    rewrites.setEditor(created)
    setEditor(created)
  }
  const value = useMemo(
    () => ({ chat, draft, rewrites, services, editor, ...texts }),
    [chat, draft, rewrites, services, editor, texts],
  )
  return (
    <AIEditorContext value={value}>
      <div className={`${css.editor} ${className}`}>
        <ChatPanel isResume={isResume} />
        <DocumentColumn aiConfig={aiConfig} onCreate={handleCreate} onClose={() => void onAction?.('editor_closed')} />
      </div>
    </AIEditorContext>
  )
}
