/*
 * Offers assistant actions as toolbar menus, one for the whole document and one for the selection,
 * and neither shows anything while `useEditorAI` yields nothing. The first passes the document's
 * text straight to the context's `onAction`. The second reads the selection, marks it and lets
 * `hand` choose a handler by action type. What fails there, a missing handler included, comes back
 * to `pick` as an exception and ends in `onError`.
 */
import type { Editor } from '@tiptap/core'
import { useState } from 'react'
import type { AIConfig } from '../../records'
import { getSelectedText } from '../edits'
import { contextOf } from '../instanceContext'
import type { ToolProps } from '../toolbar/FormatButtons'
import { ToolbarButton } from '../toolbar/ToolbarButton'
import { ToolbarMenu } from '../toolbar/ToolbarMenu'
import { useInstanceContext } from '../useEditorValue'
import { type AIMenuAction, getSelectionAIActions, getTopBarAIActions, isResumeScene } from './actions'
import { useEditorAI } from './EditorAIProvider'

const wholeText = (editor: Editor): string => editor.getText({ blockSeparator: '\n' })

/**
 * Trimmed, so that a selection of nothing but spaces counts as empty for both callers.
 */
const selectedText = (editor: Editor): string => getSelectedText(editor, ' ')?.trim() ?? ''

/** In the top bar: the assistant works on the whole document. */
export function AIWritingAssistantMenu({ editor, buttonSize }: ToolProps) {
  const { sceneType } = useInstanceContext(editor)
  if (!useEditorAI()) return null
  const pick = ({ type, label }: AIMenuAction): void => {
    // Nothing is selected here, so the same text serves as `content` and `fullContent`.
    const text = wholeText(editor)
    void contextOf(editor).get().onAction?.('ai_button', { type, label, content: text, fullContent: text })
  }
  return (
    <ToolbarMenu title="AI写作助手" text="AI写作助手" icon="lightning" buttonSize={buttonSize}>
      {getTopBarAIActions(sceneType).map((action) => (
        <Entry key={action.type} action={action} onPick={pick} />
      ))}
    </ToolbarMenu>
  )
}

/** Over a selection: the assistant works on that. */
export function SelectionAIMenu({ editor, buttonSize }: ToolProps) {
  const assistant = useEditorAI()
  // The action's type from the pick until `hand` settles, so the menu is disabled even if the
  // provider doesn't report any processing.
  const [running, setRunning] = useState<string>()
  if (!assistant) return null
  const isBusy = assistant.processing || running !== undefined
  const operation = assistant.currentOperation ?? running
  const pick = async (action: AIMenuAction): Promise<void> => {
    const text = selectedText(editor)
    // Checked again although `handleOpen` did so: the selection may have changed since the menu
    // opened.
    if (!text) return assistant.onError?.('请先选择要重写的文本')
    editor.view.focus() // the bar may go, and with it the pressed entry
    void contextOf(editor).get().onAction?.(action.type, text)
    // Stays after success; only the `catch` below takes it away.
    editor.commands.setTextSelectionHighlight()
    setRunning(action.type)
    try {
      await hand({ editor, assistant, action, text })
    } catch (error) {
      editor.commands.clearTextSelectionHighlight()
      // Something thrown that isn't an `Error`, or has an empty message, gets the general text.
      assistant.onError?.((error instanceof Error && error.message) || 'AI重写失败')
    }
    // Reached after a failure, too, since the `catch` doesn't rethrow; otherwise the menu would
    // stay disabled.
    setRunning(undefined)
  }
  const handleOpen = (): boolean => {
    const hasText = selectedText(editor) !== ''
    if (!hasText) assistant.onError?.('请选择要重写的文本后再试')
    return hasText
  }
  return (
    <ToolbarMenu title="AI" text="AI" icon="lightning" buttonSize={buttonSize} disabled={isBusy} onOpen={handleOpen}>
      {getSelectionAIActions().flatMap((action) => [
        ...(action.type === 'rewrite' ? [<hr key="line" />] : []),
        <Entry key={action.type} action={action} isRunning={isBusy && operation === action.type} onPick={pick} />,
      ])}
    </ToolbarMenu>
  )
}

interface Order {
  editor: Editor
  assistant: AIConfig['rewrite']
  action: AIMenuAction
  text: string
}

/** Gives the selected text to whoever does the work. */
async function hand({ editor, assistant, action: { type, label }, text }: Order): Promise<void> {
  const { onRequest, onOpenChat, onEnterImageGenerationMode } = assistant
  if (type === 'aiImage') return require(onEnterImageGenerationMode, '图片生成功能未配置')(text)
  if (type === 'rewrite') return require(onOpenChat, '打开聊天功能未配置')(text)
  const { sceneType, onAction } = contextOf(editor).get()
  const request = require(onRequest, 'AI重写功能未配置')
  // A resume scene gets the whole text beside the selected one, by a second `onAction` call after
  // the one in `pick`.
  if (!isResumeScene(sceneType)) await request(type, text)
  else await onAction?.('ai_button', { type, label, content: text, fullContent: wholeText(editor) })
}

/**
 * Throws rather than skipping the call, so that the user reads `missing` through `onError`.
 */
function require<T>(handler: T | undefined, missing: string): T {
  if (!handler) throw new Error(missing)
  return handler
}

interface EntryProps {
  action: AIMenuAction
  isRunning?: boolean
  /**
   * Its promise isn't awaited by the entry, so a handler has to catch its own failures.
   */
  onPick: (action: AIMenuAction) => void | Promise<void>
}

const Entry = ({ action, isRunning, onPick }: EntryProps) => (
  <ToolbarButton
    toolType="node"
    icon={action.icon}
    title={isRunning ? `${action.label} 处理中...` : action.label}
    description={action.description}
    onClick={() => void onPick(action)}
  />
)
