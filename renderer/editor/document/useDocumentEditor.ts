/*
 * Creates an editor together with its sheet and article, ties them to the instance context, and
 * destroys the editor when the component goes. The article works on the text through the sheet and
 * gets its service from the context when it asks. Changes flow out by two paths: editor updates
 * reach onUpdate as text, and a new file id in the article's store is copied to the context.
 */
import { Editor } from '@tiptap/core'
import { useEffect, useEffectEvent, useState } from 'react'
import type { AIConfig, ArticleService } from '../records'
import { DEFAULT_AI_CONFIG } from './aiConfig'
import { setArticle } from './articleOf'
import { askWriter } from './askWriter'
import { trustKey } from './cursor'
import { DocumentSheet } from './DocumentSheet'
import { createEditorExtensions } from './extensions'
import { setChatOpener } from './extensions/aiShortcuts'
import { contextOf } from './instanceContext'
import { OpenArticle } from './OpenArticle'

export interface DocumentEditorOptions {
  onEditorCreate?: (editor: Editor) => void
  /** Gets the document as Markdown after every change. */
  onUpdate?: (markdown: string) => void
  aiConfig?: AIConfig
}

export interface DocumentEditor {
  editor: Editor
  article: OpenArticle
}

/** An editor with its article, as long as the page is shown. */
export function useDocumentEditor({ onEditorCreate, onUpdate, aiConfig }: DocumentEditorOptions): DocumentEditor {
  // The function is passed, not called, so the three objects are created once and stay the same
  // through all redraws.
  const [{ editor, sheet, article }] = useState(createDocument)
  // Effect events call the latest callbacks without being dependencies. As dependencies, a new
  // callback would run the cleanup below and destroy the editor.
  const tellCreated = useEffectEvent(() => onEditorCreate?.(editor))
  const tellUpdate = useEffectEvent(() => onUpdate?.(sheet.read().content))
  useEffect(() => {
    tellCreated()
    editor.on('update', () => tellUpdate())
    return () => {
      article.leave() // its text can't be read afterwards
      editor.destroy()
    }
  }, [editor, article])
  const { enabled, enableShortcuts, rewrite } = aiConfig ?? DEFAULT_AI_CONFIG
  useEffect(() => {
    // Passing undefined withdraws the opener when the assistant or its shortcuts are switched off.
    setChatOpener(editor, enabled && enableShortcuts ? rewrite.onOpenChat : undefined)
  }, [editor, enabled, enableShortcuts, rewrite])
  return { editor, article }
}

function createDocument() {
  const editor = new Editor({
    element: document.createElement('div'),
    extensions: createEditorExtensions(),
    editorProps: {
      handleDOMEvents: { keydown: trustKey },
      attributes: {
        class: 'zelv-vedrix markdown-body result-inner',
        'aria-label': '正文',
        'aria-multiline': 'true',
        role: 'textbox',
      },
    },
  })
  const sheet = new DocumentSheet(editor)
  // Looked up at each call, since the context may get its services after the editor was created. A
  // call before that throws.
  const service = (): ArticleService => {
    const { services } = contextOf(editor).get()
    if (!services) throw new Error('The editor has no service for its articles')
    return services.apiFactory.getArticleService()
  }
  // If the other document can't be opened, the context stays as it is and no versions are shown.
  const showVersions = async (fileId: string): Promise<void> => {
    // another document may have been opened since the user was told of them
    if (article.state.fileId === fileId || (await article.open(fileId))) contextOf(editor).set({ showsVersions: true })
  }
  // showVersions refers to this constant, so its callback must not run before the constructor has
  // returned.
  const article: OpenArticle = new OpenArticle(
    sheet,
    service,
    askWriter((fileId) => void showVersions(fileId)),
  )
  setArticle(editor, article)
  article.store.subscribe(({ fileId }, before) => {
    // The store also reports changes that leave the file id alone; those don't touch the context.
    if (fileId !== before.fileId) contextOf(editor).set({ fileId })
  })
  return { editor, sheet, article }
}
