/*
 * Loads a file, draws it with the viewer for its extension, and shows loading rows or a failure in
 * the meantime. The loading effect fills `loaded`, which mounts the viewer; the viewer then
 * reports through `reports` that it has drawn or failed. Retrying or opening the file again
 * restarts the effect. A file that is covered before it was drawn gives up its load and begins
 * again when it comes forward.
 */
import { Button } from 'antd'
import { type KeyboardEvent, Suspense, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react'
import { IconButton } from '../shell/ui/marks/IconButton'
import { LoadingRows } from '../shell/ui/page/LoadingRows'
import { StateNotice } from '../shell/ui/page/StateNotice'
import css from './FileView.module.css'
import { linkOf } from './previewIdentity'
import type { PreviewFile } from './previewTabs'
import { saveArtifactFileQuietly } from './saveFile'
import { type Failure, failureOf, failureTexts } from './viewers/failure'
import { type LoadedFile, loadFile } from './viewers/loadFile'
import { ViewerBoundary } from './viewers/ViewerBoundary'
import { ViewerFoot } from './viewers/ViewerFoot'
import { viewerOf } from './viewers/viewers'

interface FileViewProps {
  file: PreviewFile
  /** Grows when the user asks for the same file again. */
  openings?: number
  /** Another file lies over this one. */
  isBehind?: boolean
  /** The user doesn't want to wait for it. */
  onCancel?: () => void
}

/** One file with what can be done with it. */
export function FileView({ file, openings = 1, isBehind = false, onCancel }: FileViewProps) {
  const { name, ext } = file
  const link = linkOf(file)
  const { Viewer, limit } = viewerOf(ext)
  // Its value means nothing; a change restarts the loading effect.
  const [attempt, setAttempt] = useState(0)
  const [loaded, setLoaded] = useState<LoadedFile>()
  const [isDrawn, setDrawn] = useState(false)
  const [failure, setFailure] = useState<Failure>()
  const [shownOpenings, setShownOpenings] = useState(openings)
  // State instead of a ref, because the viewer needs a redraw once this element exists.
  const [foot, setFoot] = useState<HTMLElement | null>(null)
  const reports = useMemo(
    () => ({ onDrawn: () => setDrawn(true), onFail: (error: unknown) => setFailure(failureOf(error)) }),
    [],
  )

  // A file that failed gets a new chance when it is asked for again: the failure goes while
  // drawing, and the effect loads because `openings` is among its dependencies.
  if (openings !== shownOpenings) {
    setShownOpenings(openings)
    setFailure(undefined)
  }

  // what isn't open yet when another file is wanted begins again when the user returns
  const isWanted = !isBehind || isDrawn
  // As an effect event it reads the latest `loaded` without depending on it. As a dependency, each
  // finished load would start the next one.
  const load = useEffectEvent((signal: AbortSignal) => loadFile(link, limit, signal, loaded))
  const take = useEffectEvent((next: LoadedFile) => {
    // The same object means that the drawn viewer stays. Lowering `isDrawn` here would bring back
    // the loading rows with no new viewer to end them.
    if (next === loaded) return
    setLoaded(next)
    setDrawn(false)
  })
  const fail = useEffectEvent((error: unknown) => {
    // what can be read stays
    if (isDrawn) console.warn(`${name} couldn't be loaded again:`, error)
    else reports.onFail(error)
  })
  useEffect(() => {
    if (!isWanted) return
    const loading = new AbortController()
    // Once aborted, neither outcome counts, so a late answer for an earlier link can't replace the
    // current file.
    load(loading.signal).then(
      (next) => loading.signal.aborted || take(next),
      (error: unknown) => loading.signal.aborted || fail(error),
    )
    return () => loading.abort()
  }, [link, attempt, openings, isWanted])

  const content = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const place = content.current!
    // Focus moves in only from an element around the content, such as the panel's section; whoever
    // is typing elsewhere keeps it. The body is left out, as it contains everything and has the
    // focus when nothing else does.
    if (isDrawn && document.activeElement?.contains(place) && document.activeElement !== document.body)
      place.querySelector<HTMLElement>('[tabindex="0"], button, iframe')?.focus()
  }, [isDrawn])

  /** Of a file, all is its text, and not that of the whole page. */
  const handleKeyDown = (event: KeyboardEvent): void => {
    const text = content.current!.querySelector('[tabindex="0"]')
    if (!text || event.defaultPrevented || event.key.toLowerCase() !== 'a' || !(event.ctrlKey || event.metaKey)) return
    // A key pressed outside the text is sent to the text as a copy. The copy bubbles back to this
    // handler: if the viewer has prevented it, the check above ends it, otherwise its target now
    // lies in the text and all of it is selected.
    event.preventDefault()
    // only a workbook knows all its cells, also when one of its sheets was just chosen below it
    if (text.contains(event.target as Node)) getSelection()!.selectAllChildren(text)
    else text.dispatchEvent(new globalThis.KeyboardEvent('keydown', event.nativeEvent))
  }
  const handleSave = (): void => void saveArtifactFileQuietly(link, name)
  const handleRetry = (): void => {
    setFailure(undefined)
    setAttempt(attempt + 1)
  }
  return (
    <div className={css.view}>
      <div ref={content} className={css.content} onKeyDown={handleKeyDown}>
        {loaded && isWanted && !failure && (
          <ViewerFoot value={foot}>
            <ViewerBoundary key={loaded.id} onFail={reports.onFail}>
              <Suspense>
                <Viewer name={name} ext={ext} data={loaded.data} {...reports} />
              </Suspense>
            </ViewerBoundary>
          </ViewerFoot>
        )}
        {!isDrawn && !failure && (
          <div className={css.loading}>
            <LoadingRows count={8} label="正在打开文件" />
            {onCancel && <Button onClick={onCancel}>取消</Button>}
          </div>
        )}
        {failure && (
          <div className={css.failure}>
            <StateNotice
              kind="failed"
              {...failureTexts[failure]}
              action={
                failure === 'unreachable' || failure === 'slow'
                  ? { label: '重试', onClick: handleRetry }
                  : { label: '保存文件', onClick: handleSave }
              }
            />
          </div>
        )}
      </div>
      <footer className={css.foot}>
        <div ref={setFoot} />
        <IconButton icon="download" label="保存文件" onClick={handleSave} />
      </footer>
    </div>
  )
}
