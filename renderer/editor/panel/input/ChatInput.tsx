/*
 * Puts together a question from the draft's text, tags, files and quote, and hands it over when
 * the user sends. The draft holds that state, while the chat and the rewrites tell whether
 * something is being written; this component keeps none of it itself. Tags decide whether a
 * picture is to be drawn, and that, together with the kind of document, decides which tools and
 * buttons appear.
 */
import { useState } from 'react'
import { useStore } from 'zustand'
import { ComposerBox } from '../../../shell/ui/composer/ComposerBox'
import { SendStopButton } from '../../../shell/ui/composer/SendStopButton'
import { AnchoredPanel } from '../../../shell/ui/floating/AnchoredPanel'
import { IconButton } from '../../../shell/ui/marks/IconButton'
import { chooseFiles } from '../../../uploads'
import { clearSelection } from '../../document/edits'
import { useAIEditor } from '../useAIEditor'
import { useChatState } from '../useChatState'
import { tellRefusal } from '../tellRefusal'
import { acceptedFiles, MOST_FILES } from './attachments'
import { AttachmentStrip } from './AttachmentStrip'
import css from './ChatInput.module.css'
import { ContextChips } from './ContextChips'
import { ImageOptions } from './ImageOptions'
import { excessOf, isPicture, MOST_CHARACTERS } from './QuestionDraft'
import { ResumeModeButtons } from './ResumeModeButtons'
import { TagChatInput } from './TagChatInput'

const TEXTS = { send: '发送消息', stop: '停止输出' }

/** Where questions to the editor's assistant are put together. */
export function ChatInput({ isResume }: { isResume: boolean }) {
  const { chat, draft, rewrites, editor } = useAIEditor()
  const isAnswering = useChatState(chat, (state) => state.isAnswering)
  const isRewriting = useStore(rewrites.store, (state) => state.isWriting)
  const files = useStore(draft.uploads.files)
  // There is no selector here, so every change of the draft's state renders the whole input again.
  // The smaller components below select just the part they need.
  const { text, tags } = useStore(draft.store)
  const isDrawing = isPicture({ tags })
  // Files that still wait for their turn count as well: the button stays busy until no file is
  // waiting or uploading. A failed upload doesn't hold it up.
  const isUploading = files.some(({ status }) => status === 'waiting' || status === 'uploading')
  const isTooLong = text.length > MOST_CHARACTERS

  // Both the button and the field's submit come through here. The button is disabled for an empty
  // text but not for one of mere spaces, so that case ends here without a message.
  const send = (): void => {
    if (!text.trim()) return
    tellRefusal(draft.send())
  }
  // The button shows its stop side for an answer as well as for a rewrite, so one press has to end
  // both.
  const stop = (): void => {
    chat.stop()
    rewrites.stop()
  }
  // The quote goes together with the selection in the document, or the passage would stay selected
  // there with no chip to match. There may be no editor yet, and the draft is cleared even then.
  const forget = (): void => {
    if (editor) clearSelection(editor)
    draft.forgetQuote()
  }
  // While drawing, the dialog lets the user pick one file at a time, and the accepted kinds
  // differ; otherwise several can be picked at once.
  const choose = async (): Promise<void> =>
    draft.attach(await chooseFiles({ accept: acceptedFiles(isDrawing), multiple: !isDrawing }))
  // The full queue comes first, since the button is disabled then and its label has to say why,
  // whatever the mode.
  const attachTitle = files.length >= MOST_FILES ? '已达到最大文件数量 (10个)' : isDrawing ? '上传参考图' : '添加附件'

  // Drawing goes before the kind of document: a resume shows the picture options too while a
  // picture tag is set. Outside of drawing the plus button is left out for a resume, whose own
  // buttons get the same file chooser.
  return (
    <ComposerBox
      isAnswering={isAnswering}
      onFiles={(dropped) => draft.attach(dropped)}
      chips={
        <>
          <AttachmentStrip
            files={files}
            onRemove={(id) => draft.detach(id)}
            onRetry={(id) => draft.uploads.retry(id)}
          />
          <ContextChips draft={draft} onForget={forget} />
        </>
      }
      tools={
        isDrawing ? <ImageOptionsPopover /> : isResume ? <ResumeModeButtons onChoose={choose} /> : <Capabilities />
      }
      actions={
        <>
          {(!isResume || isDrawing) && (
            <IconButton
              icon="plus"
              size={32}
              label={attachTitle}
              disabled={files.length >= MOST_FILES}
              onClick={() => void choose()}
            />
          )}
          <SendStopButton
            answering={isAnswering || isRewriting}
            busy={isUploading}
            disabled={!text || isTooLong}
            texts={TEXTS}
            onSend={send}
            onStop={stop}
          />
        </>
      }
      below={
        isTooLong && (
          <p role="status" className={css.excess}>
            {excessOf(text)}
          </p>
        )
      }
    >
      <TagChatInput draft={draft} onSubmit={send} />
    </ComposerBox>
  )
}

function Capabilities() {
  const { draft } = useAIEditor()
  const capabilities = useStore(draft.store, (state) => state.capabilities)
  return (
    <>
      <IconButton
        icon="globe"
        size={32}
        round
        label="网络搜索"
        pressed={capabilities.includes('web_search')}
        onClick={() => draft.toggle('web_search')}
      />
      <IconButton
        icon="think"
        size={32}
        round
        label="深度思考"
        pressed={capabilities.includes('deep_think')}
        onClick={() => draft.toggle('deep_think')}
      />
    </>
  )
}

/**
 * Lets the user set the style and ratio of a picture in a panel beside its button.
 */
function ImageOptionsPopover() {
  const { draft } = useAIEditor()
  const tags = useStore(draft.store, (state) => state.tags)
  // The button element is both the place of the panel and the sign that it is open; null means
  // closed. A second click therefore sets null instead of the element.
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  return (
    <>
      <button
        type="button"
        className={css.tool}
        aria-haspopup="dialog"
        aria-expanded={anchor !== null}
        onClick={({ currentTarget }) => setAnchor(anchor ? null : currentTarget)}
      >
        风格设定
      </button>
      {anchor && (
        <AnchoredPanel label="风格设定" anchor={anchor} onClose={() => setAnchor(null)}>
          <ImageOptions tags={tags} onChoose={(tag) => draft.choose(tag)} />
        </AnchoredPanel>
      )}
    </>
  )
}
