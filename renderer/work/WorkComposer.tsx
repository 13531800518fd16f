/*
 * Lets the user write a task, attach files and skills, and send it. The text lives in the draft of
 * the current conversation and in an uncontrolled textarea; `hasText` is the part of it that
 * rendering needs. Typing goes from the field to the draft, while switching conversations, a
 * returned question and sending go from the draft to the field. Files and sending pass through
 * `page`, and a send waits until the history has loaded.
 */
import { useAtomValue } from 'jotai'
import { splitTextAndSkills, useTaskHelperStore } from '../conversation'
import {
  type ClipboardEvent,
  lazy,
  type Ref,
  Suspense,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { useStore } from 'zustand'
import { currentChatId, placeAtom, stayHere } from '../conversationList'
import { eventBus } from '../shell/eventBus'
import { tell } from '../shell/host'
import { ComposerBox } from '../shell/ui/composer/ComposerBox'
import { ComposerInput } from '../shell/ui/composer/ComposerInput'
import { MenuEntry } from '../shell/ui/composer/MenuEntry'
import { MoreActionsMenu } from '../shell/ui/floating/MoreActionsMenu'
import { SendStopButton } from '../shell/ui/composer/SendStopButton'
import { useTypedAhead } from '../shell/ui/composer/typedAhead'
import { takeFocus } from '../shell/utilities'
import { chooseFiles } from '../uploads'
import type { CatalogTab } from './capability'
import { draftOf } from './draft/drafts'
import type { TaskDraft } from './draft/TaskDraft'
import { taskRuntime } from './taskRuntime'
import type { WorkConversation } from './WorkConversation'

/**
 * Fetched once a draft has skills or files, as it is rendered only then.
 */
const DraftItems = lazy(async () => ({ default: (await import('./draft/DraftItems')).DraftItems }))

export interface SuggestedFile {
  name: string
  address: string
}

export interface ComposerHandle {
  focus: () => void
  /** Takes a suggestion; what stood there can be had back by undoing. */
  fill: (text: string, file?: SuggestedFile) => void
  /** The newest question, which has come back. What was written besides it stays. */
  sendAgain: () => void
}

interface WorkComposerProps {
  ref: Ref<ComposerHandle>
  page: WorkConversation
  /** Nothing was asked yet. */
  isFirst: boolean
  onOpenCatalog: (tab: CatalogTab) => void
}

export function WorkComposer({ ref, page, isFirst, onOpenCatalog }: WorkComposerProps) {
  const input = useRef<HTMLTextAreaElement>(null)
  const [menuOpen, setMenuOpen] = useState(false)
  // `draft.text` is read without a subscription, so this flag is what makes the send button follow
  // the typing.
  const [hasText, setHasText] = useState(false)
  const isAnswering = useTaskHelperStore((state) => state.isAnswering)
  useAtomValue(placeAtom) // of another account it is another one
  const draft = draftOf(useAtomValue(currentChatId))
  const hasSkills = useStore(draft.state, ({ skills }) => skills.length > 0)
  const hasFiles = useStore(draft.uploads.files, (files) => files.length > 0)
  const returned = useStore(draft.state, (state) => state.returned)
  // One file that isn't ready disables the send button. `submit` doesn't look at this; there the
  // result of `page.send` decides.
  const isBlocked = useStore(draft.uploads.files, (files) => files.some(({ status }) => status !== 'ready'))

  const takeText = (text: string): void => {
    draft.setText(text)
    setHasText(text.trim() !== '')
  }
  // A layout effect runs before the browser paints, so the former conversation's text doesn't show
  // for a moment in the new one. `returned` is a dependency because a question can come back while
  // the draft object stays the same.
  useLayoutEffect(() => {
    const element = input.current
    if (!element) return
    if (element.value !== draft.text) element.value = draft.text
    setHasText(draft.text.trim() !== '')
    takeFocus(element)
  }, [draft, returned])
  useEffect(() => eventBus.on('work-files', (files) => page.addFiles(files)), [page])

  /** A copied question brings its skills along. */
  const handlePaste = (event: ClipboardEvent): void => {
    const { text, skills } = splitTextAndSkills(event.clipboardData.getData('text/plain'))
    // Without skills the browser's own paste goes on untouched.
    if (skills.length === 0) return
    event.preventDefault()
    // Unlike setting `value`, this keeps the undo history and fires an input event, through which
    // `takeText` updates the draft.
    document.execCommand('insertText', false, text)
    draft.addSkills(skills)
  }
  // The draft whose question waits for the history. As a ref it is seen by a second press at once,
  // without a render between.
  const waiting = useRef<TaskDraft>(null)
  const submit = async (text = draft.text): Promise<void> => {
    // Drops a repeated send of the same draft, which would otherwise go out twice after loading.
    // Another draft isn't held up by it.
    if (waiting.current === draft) return
    if (taskRuntime.state.getState().history === 'loading') {
      // Taken before the wait and asked after it: if the user has moved elsewhere meanwhile, the
      // question isn't sent. `text` was fixed at the call, so later typing doesn't get into it.
      const isStillHere = stayHere()
      waiting.current = draft
      await taskRuntime.whenLoaded()
      waiting.current = null
      if (!isStillHere()) return
    }
    // A refused send leaves the field as it is. The send comes first in the condition, so it
    // happens even if the field has gone.
    if (!page.send(text) || !input.current) return
    // The draft is the source after a send, so the field takes over whatever `page.send` left in
    // it.
    input.current.value = draft.text
    setHasText(draft.text.trim() !== '')
  }
  // Has no dependency list, so the handle is renewed at each render and works with the current
  // draft.
  useImperativeHandle(ref, () => ({
    focus: () => input.current?.focus(),
    fill: (text, file) => {
      const element = input.current
      if (!element) return
      element.focus()
      // The insertion replaces the selection in the focused field, so focus and selection must
      // come first. The old text then goes in a step that can be undone.
      element.select()
      document.execCommand('insertText', false, text)
      draft.setSuggestedFile(file)
    },
    sendAgain: () => {
      const questions = useTaskHelperStore.getState().getMessages()
      // With no user message the content is undefined, and the default parameter makes `submit`
      // send the draft's text instead.
      void submit(questions.findLast(({ role }) => role === 'user')?.content)
    },
  }))
  useTypedAhead(input, draft, (text) => void submit(text))
  const addFiles = async (): Promise<void> => {
    page.addFiles(await chooseFiles({ accept: '', multiple: true }))
    // Puts the focus back in the field after the choice, so that typing can go on.
    input.current?.focus()
  }
  return (
    <ComposerBox
      isAnswering={isAnswering}
      onFiles={(files) => page.addFiles(files)}
      chips={
        (hasSkills || hasFiles) && (
          <Suspense>
            <DraftItems draft={draft} onRetry={(id) => page.retryFile(id)} />
          </Suspense>
        )
      }
      tools={
        <MoreActionsMenu open={menuOpen} onOpenChange={setMenuOpen}>
          <MenuEntry icon="file" label="添加文件" onClick={() => void addFiles()} />
          <MenuEntry icon="cut" label="截图" onClick={() => tell('capture:start')} />
          <MenuEntry icon="skills" label="技能与连接器" onClick={() => onOpenCatalog('skill')} />
        </MoreActionsMenu>
      }
      actions={
        <SendStopButton
          answering={isAnswering}
          disabled={!hasText || isBlocked}
          onSend={() => void submit()}
          onStop={() => taskRuntime.stop()}
        />
      }
    >
      <ComposerInput
        ref={input}
        aria-label="任务要求"
        placeholder={isFirst ? '说说你想完成的事，也可以附上文件' : '发消息'}
        onInput={({ currentTarget }) => takeText(currentTarget.value)}
        onPaste={handlePaste}
        onSubmit={() => void submit()}
      />
    </ComposerBox>
  )
}
