import { type ReactNode, Suspense, useEffect, useEffectEvent, useRef, useState } from 'react'
import { SLIDE_EXTS, WORD_EXTS } from '../shell/utilities/fileKinds'
import { watchSight } from '../shell/utilities/watchSight'
import css from './FirstPage.module.css'
import { loadFile } from './viewers/loadFile'
import { ViewerBoundary } from './viewers/ViewerBoundary'
import { viewerOf } from './viewers/viewers'

/** In bytes. A larger file would be laid out for long, for a glance at its beginning. */
const MOST = 1024 * 1024
const SHOWN = [...WORD_EXTS, ...SLIDE_EXTS, 'pdf']

interface FirstPageProps {
  name: string
  /** In lower case. */
  ext: string
  /** Where the file can be had; empty when it can't. Asked once it is in sight. */
  findLink: () => Promise<string>
  /** What shows a file that is too large, of another kind, or can't be had. */
  instead: ReactNode
}

/** How a file begins, only to be looked at. */
export function FirstPage({ name, ext, findLink, instead }: FirstPageProps) {
  const place = useRef<HTMLDivElement>(null)
  const [data, setData] = useState<Blob>()
  const [hasFailed, setFailed] = useState(!SHOWN.includes(ext))
  const load = useEffectEvent(async (signal: AbortSignal) => {
    try {
      const link = await findLink()
      if (signal.aborted) return
      if (link) setData((await loadFile(link, MOST, signal)).data)
      else setFailed(true)
    } catch {
      // whoever opens the file is told why
      if (!signal.aborted) setFailed(true)
    }
  })
  useEffect(() => {
    if (hasFailed) return
    const shown = new AbortController()
    const end = watchSight(place.current!, ({ isIntersecting }) => {
      if (!isIntersecting) return
      end()
      void load(shown.signal)
    })
    return () => {
      end()
      shown.abort()
    }
  }, [hasFailed])

  if (hasFailed) return instead
  const { Viewer } = viewerOf(ext)
  return (
    <div ref={place} inert aria-hidden="true" className={css.page}>
      {data && (
        <ViewerBoundary onFail={() => setFailed(true)}>
          <Suspense>
            <Viewer name={name} ext={ext} data={data} onDrawn={ignore} onFail={() => setFailed(true)} />
          </Suspense>
        </ViewerBoundary>
      )}
    </div>
  )
}
const ignore = (): void => {}
