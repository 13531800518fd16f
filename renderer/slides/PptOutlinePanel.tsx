/*
 * Loads the outline stored with a conversation and picks one of four views: a failure notice with
 * retry, loading rows, the caller's notice, or the editable outline with its footer. The stored
 * data is turned into one OutlineMaker, which the drop handlers, the body and the footer all
 * share, so a file dropped anywhere on the panel reaches the outline that is shown.
 */
import type { ReactNode } from 'react'
import type { Id } from '../../shared/service/endpoint'
import { CLIENT_ERROR, ClientError } from '../shell/api'
import { LoadingRows } from '../shell/ui/page/LoadingRows'
import { StateNotice } from '../shell/ui/page/StateNotice'
import { useLoaded } from '../shell/useLoaded'
import { fileDrops } from './fileDrops'
import { OutlineMaker } from './OutlineMaker'
import { PptOutlineBody } from './PptOutlineBody'
import { PptOutlineFooter } from './PptOutlineFooter'
import css from './PptOutlinePanel.module.css'
import { getTempSaveAdvanced } from './slidesApi'
import { useOutlineMaker } from './useOutlineMaker'

interface PptOutlinePanelProps {
  chatId: Id
  /** For a conversation without an outline. */
  notice: ReactNode
}

/** The outline that was stored with a conversation, to be changed and made into a deck. */
export function PptOutlinePanel({ chatId, notice }: PptOutlinePanelProps) {
  const { value: maker, isFailed, retry } = useLoaded(() => readStored(chatId))
  // Called before the early returns because hooks must run in the same order at each render; it
  // therefore also gets undefined and null.
  useOutlineMaker(maker)
  if (isFailed) return <StateNotice kind="failed" title="大纲没能加载" action={{ label: '重试', onClick: retry }} />
  // undefined means that nothing has arrived yet, null that there is no outline. Merging the two
  // checks would show the notice during loading.
  if (maker === undefined) return <LoadingRows />
  if (maker === null) return notice
  return (
    <div className={css.panel} {...fileDrops(maker)}>
      <div>
        <PptOutlineBody maker={maker} />
      </div>
      <PptOutlineFooter maker={maker} />
    </div>
  )
}

/** null: there is none. */
async function readStored(chatId: Id): Promise<OutlineMaker | null> {
  try {
    const stored = await getTempSaveAdvanced(chatId)
    return stored ? OutlineMaker.ofStored(chatId, stored) : null
  } catch (error) {
    // A business error counts as "no outline" and leads to the notice. Other errors are thrown on,
    // so that useLoaded can report them as a failure with a retry.
    if (error instanceof ClientError && error.code === CLIENT_ERROR.business) return null
    throw error
  }
}
