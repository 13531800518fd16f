import { useAtomValue } from 'jotai'
import { useTaskHelperStore } from '../conversation'
import { watchSight } from '../shell/utilities/watchSight'
import {
  type ClipboardEvent,
  lazy,
  type MouseEvent,
  type Ref,
  Suspense,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { useStore } from 'zustand'
import { currentChatId } from '../conversationList'
import { eventBus } from '../shell/eventBus'
import { tell } from '../shell/host'
import css from '../shell/ui/composer/Composer.module.css'
import { ComposerInput } from '../shell/ui/composer/ComposerInput'
import { MenuEntry } from '../shell/ui/composer/MenuEntry'
import { MoreActionsMenu } from '../shell/ui/floating/MoreActionsMenu'
import { SendStopButton } from '../shell/ui/composer/SendStopButton'
import { takeFocus } from '../shell/utilities'
import { chooseFiles } from '../uploads'
import type { CatalogTab } from './capability'
import { draftOf } from './draft/drafts'
import { taskRuntime } from './taskRuntime'
import type { WorkConversation } from './WorkConversation'

const DraftItems = lazy(async () => ({ default: (await import('./draft/DraftItems')).DraftItems }))

export interface SuggestedFile {
  name: string
  address: string
}

export interface ComposerHandle {
  focus: () => void
  /** Takes a suggestion; what stood there can be had back by undoing. */
  fill: (text: string, file?: SuggestedFile) => void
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
  const [hasText, setHasText] = useState(false)
  const isAnswering = useTaskHelperStore((state) => state.isAnswering)
  const draft = draftOf(useAtomValue(currentChatId))
  const hasSkills = useStore(draft.state, ({ skills }) => skills.length > 0)
  const hasFiles = useStore(draft.uploads.files, (files) => files.length > 0)
  const returned = useStore(draft.state, (state) => state.returned)
  const isBlocked = useStore(draft.uploads.files, (files) => files.some(({ status }) => status !== 'ready'))

  const takeText = (text: string): void => {
    draft.setText(text)
    setHasText(text.trim() !== '')
  }
  useLayoutEffect(() => {
    const element = input.current
    if (!element) return
    if (element.value !== draft.text) element.value = draft.text
    setHasText(draft.text.trim() !== '')
    takeFocus(element)
  }, [draft, returned])
  useEffect(() => {
    if (!isAnswering && input.current) takeFocus(input.current)
  }, [isAnswering])
  useEffect(
    // back from the catalog or the space
    () => watchSight(input.current!, ({ isIntersecting }) => isIntersecting && takeFocus(input.current!)),
    [],
  )
  useEffect(() => eventBus.on('work-files', (files) => page.addFiles(files)), [page])

  useImperativeHandle(ref, () => ({
    focus: () => input.current?.focus(),
    fill: (text, file) => {
      const element = input.current
      if (!element) return
      element.focus()
      element.select()
      document.execCommand('insertText', false, text)
      draft.setSuggestedFile(file)
    },
  }))

  const submit = (): void => {
    if (!page.send() || !input.current) return
    input.current.value = ''
    setHasText(false)
  }
  const handlePaste = (event: ClipboardEvent): void => {
    const { files, types } = event.clipboardData
    // spreadsheets copy a picture of their cells beside the text
    if (files.length === 0 || types.includes('text/plain')) return
    event.preventDefault()
    page.addFiles([...files])
  }
  const focusInput = (event: MouseEvent): void => {
    if (event.target instanceof Element && event.target.closest('button, textarea, input, a')) return
    event.preventDefault()
    input.current?.focus()
  }
  const addFiles = async (): Promise<void> => {
    page.addFiles(await chooseFiles({ accept: '', multiple: true }))
    input.current?.focus()
  }
  return (
    <div className={css.box} onMouseDown={focusInput} onPaste={handlePaste}>
      {(hasSkills || hasFiles) && (
        <Suspense>
          <DraftItems draft={draft} />
        </Suspense>
      )}
      <ComposerInput
        ref={input}
        aria-label="任务要求"
        placeholder={isFirst ? '说说你想完成的事，也可以附上文件' : '发消息'}
        onInput={({ currentTarget }) => takeText(currentTarget.value)}
        onSubmit={submit}
      />
      <div className={css.toolbar}>
        <MoreActionsMenu open={menuOpen} onOpenChange={setMenuOpen}>
          <MenuEntry icon="file" label="添加文件" onClick={() => void addFiles()} />
          <MenuEntry icon="cut" label="截图" onClick={() => tell('capture:start')} />
          <MenuEntry icon="skills" label="技能与连接器" onClick={() => onOpenCatalog('skill')} />
        </MoreActionsMenu>
        <span className={css.spacer} />
        <SendStopButton
          answering={isAnswering}
          disabled={!hasText || isBlocked}
          onSend={submit}
          onStop={() => taskRuntime.stop()}
        />
      </div>
    </div>
  )
}
