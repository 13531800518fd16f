/*
 * Shows the writing editor over the desk, either for an answer's document or for the question that
 * begins a new conversation. Both ways put what to open into handOff and then raise the vedrix
 * flag, which mounts the overlay; the overlay reads handOff as it mounts, so this order matters.
 * While it is open, the desk beneath is inert and hears of no drags. When the editor closes itself
 * or the conversation changes, the flag is lowered and handleEditorClosed is told.
 */
import { type ComponentProps, Suspense, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { type ChatPlaces, handleEditorClosed, useVedrixStore } from '../../chat'
import { type ChatAnswerRecord, draftOf, firstText, type Question } from '../../conversation'
import { onConversationChange, stayHere } from '../../conversationList'
import { eventBus } from '../../shell/eventBus'
import { fetched } from '../../shell/fetched'
import { tellFailure } from '../../shell/tellFailure'
import { useFocusReturn } from '../../shell/ui/floating/useFocusReturn'
import type { EditorBaseParam } from '../records'
import css from './EditorOverlay.module.css'
import { beginResume } from './beginResume'
import { getEditorHandoffParams, type HandOff, handOff } from './handOff'

type Page = ComponentProps<NonNullable<ChatPlaces['dialogs']>[number]>['page']

const editor = fetched(async () => (await import('../panel/AIEditor')).AIEditor)

/** Opens an answer's document over the whole desk. */
export async function openVedrix(item: ChatAnswerRecord): Promise<void> {
  // Taken before the load, so that the check behind it notices a user who left while the editor
  // was still loading.
  const isStillHere = stayHere()
  await editor.load()
  if (isStillHere()) openEditorOverlay({ item })
}

/** Takes the question of a writing form for the editor: a conversation begins there, and answers it. */
export async function writeInEditor({ writingForm, text, giveBack, forReload }: Question): Promise<boolean> {
  // False means that nothing was done and the question stays with the caller. Past this line the
  // result is true even after a failure, as giveBack and the notice have then dealt with it.
  if (!writingForm || !text.trim()) return false
  const isStillHere = stayHere()
  try {
    await editor.load()
    const chatId = await beginResume(isStillHere)
    const draft = draftOf(chatId)
    openEditorOverlay({ resume: { chatId, prompt: text }, giveBack: () => forReload && draft.restore(forReload) })
  } catch (error) {
    giveBack?.()
    tellFailure(error, '创建失败，请稍后重试')
  }
  return true
}

function openEditorOverlay(opened: HandOff): void {
  // The true replaces the whole state instead of merging. Otherwise the resume of an earlier
  // opening would stay beside a new item, and getEditorHandoffParams prefers resume.
  handOff.setState(opened, true)
  useVedrixStore.getState().setVedrix(true)
}

const close = (): void => useVedrixStore.getState().setVedrix(false)

/** The writing editor over the desk, while it is open. */
export function EditorOverlay({ page }: { page: Page }) {
  const isOpen = useVedrixStore(({ vedrix }) => vedrix)
  // The cleanup lowers the flag when the page goes; else the next mounting would find it raised
  // and open the editor at once.
  useEffect(() => close, [])
  return isOpen && <OpenedEditor page={page} />
}

function OpenedEditor({ page }: { page: Page }) {
  const baseParam = useBaseParam(page)
  // Kept from the mounting, so that a later change of handOff can't swap the way back of this
  // question.
  const [{ giveBack }] = useState(handOff.getState)
  useFocusReturn()
  const leave = useEffectEvent(() => {
    close()
    handleEditorClosed(page)
  })
  useEffect(() => {
    // whatever takes the conversation's place: the document saves itself when it goes
    const ends = [eventBus.on('closeAIEditor', leave), onConversationChange(leave)]
    window.addEventListener('workbench-surface-hidden', leave)
    return () => {
      for (const end of ends) end()
      window.removeEventListener('workbench-surface-hidden', leave)
    }
  }, [])
  // The overlay hangs on the body, not within root, so it stays usable while everything in root
  // takes neither focus nor clicks.
  useLayoutEffect(() => {
    const desk = document.getElementById('root')
    if (!desk) return
    desk.inert = true
    return () => void (desk.inert = false)
  }, [])
  const overlay = useRef<HTMLDivElement>(null)
  useEffect(() => keepDrags(overlay.current!), [])
  // Made once, so that the editor gets the same function at every render. Other actions pass
  // through without effect.
  const [handleAction] = useState(() => (action: string) => {
    if (action !== 'close' && action !== 'editor_closed') return
    close()
    handleEditorClosed(page)
  })
  return createPortal(
    <div ref={overlay} role="dialog" aria-modal="true" aria-label="写作编辑器" className={css.overlay}>
      {baseParam && (
        <Suspense>
          <editor.Fetched businessId={1001} baseParam={baseParam} onAction={handleAction} onUnwritten={giveBack} />
        </Suspense>
      )}
    </div>,
    document.body,
  )
}

/** As it was when the editor opened. */
function useBaseParam({ session }: Page): EditorBaseParam | undefined {
  const [baseParam, setBaseParam] = useState<EditorBaseParam>()
  useEffect(() => {
    let isOpen = true
    // Read before the wait below, so that what the conversation receives meanwhile doesn't change
    // what the editor begins with.
    const opened = handOff.getState()
    const { chatId, mergedList: records } = session.state
    const read = async (): Promise<void> => {
      const ssoSessionId = firstText(await window.pageChannel?.getStoreValue('ssoSessionId', ''))
      // By the time the value arrives, the overlay may be gone or have another session.
      if (isOpen) setBaseParam(getEditorHandoffParams({ ...opened, chatId, records, ssoSessionId }))
    }
    read().catch(reportError)
    return () => void (isOpen = false)
  }, [session])
  return baseParam
}

/** The desk beneath takes files that are dropped anywhere on the window: it hears of none. */
function keepDrags(overlay: HTMLElement): () => void {
  const listening = new AbortController()
  // Listens while the event bubbles: elements inside the overlay that listen themselves have had
  // it by then, and it goes no further up.
  const keep = (event: DragEvent): void => {
    event.stopPropagation()
    // else the browser would open the file in place of the page
    if (event.dataTransfer?.types.includes('Files')) event.preventDefault()
  }
  for (const name of ['dragenter', 'dragover', 'dragleave', 'drop'] as const)
    overlay.addEventListener(name, keep, { signal: listening.signal })
  return () => listening.abort()
}
