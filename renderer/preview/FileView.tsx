import { Button } from 'antd'
import { Suspense, useEffect, useMemo, useRef, useState } from 'react'
import { IconButton } from '../shell/ui/marks/IconButton'
import { LoadingRows } from '../shell/ui/page/LoadingRows'
import { StateNotice } from '../shell/ui/page/StateNotice'
import css from './FileView.module.css'
import { linkOf } from './previewIdentity'
import type { PreviewFile } from './previewTabs'
import { saveArtifactFileQuietly } from './saveFile'
import { type Failure, failureOf, failureTexts } from './viewers/failure'
import { loadFile } from './viewers/loadFile'
import { ViewerBoundary } from './viewers/ViewerBoundary'
import { ViewerFoot } from './viewers/ViewerFoot'
import { viewerOf } from './viewers/viewers'

interface FileViewProps {
  file: PreviewFile
  /** Another file lies over this one. */
  isBehind?: boolean
  /** The user doesn't want to wait for it. */
  onCancel?: () => void
}

/** One file with what can be done with it. */
export function FileView({ file, isBehind = false, onCancel }: FileViewProps) {
  const { name, ext } = file
  const link = linkOf(file)
  const { Viewer, limit } = viewerOf(ext)
  const [attempt, setAttempt] = useState(0)
  const [data, setData] = useState<Blob>()
  const [isDrawn, setDrawn] = useState(false)
  const [failure, setFailure] = useState<Failure>()
  const [foot, setFoot] = useState<HTMLElement | null>(null)
  const reports = useMemo(
    () => ({ onDrawn: () => setDrawn(true), onFail: (error: unknown) => setFailure(failureOf(error)) }),
    [],
  )

  // what isn't open yet when another file is wanted begins again when the user returns
  const isWanted = !isBehind || isDrawn
  useEffect(() => {
    if (!isWanted) return
    const loading = new AbortController()
    loadFile(link, limit, loading.signal).then(setData, (error: unknown) => {
      if (!loading.signal.aborted) reports.onFail(error)
    })
    return () => {
      loading.abort()
      setData(undefined)
    }
  }, [link, limit, attempt, isWanted, reports])

  const content = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const place = content.current!
    if (isDrawn && document.activeElement?.contains(place) && document.activeElement !== document.body)
      place.querySelector<HTMLElement>('[tabindex="0"], button, iframe')?.focus()
  }, [isDrawn])

  const handleSave = (): void => void saveArtifactFileQuietly(link, name)
  const handleRetry = (): void => {
    setFailure(undefined)
    setAttempt(attempt + 1)
  }
  return (
    <div className={css.view}>
      <div ref={content} className={css.content}>
        {data && !failure && (
          <ViewerFoot value={foot}>
            <ViewerBoundary onFail={reports.onFail}>
              <Suspense>
                <Viewer name={name} ext={ext} data={data} {...reports} />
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
                failure === 'unreachable'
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
