import { Button } from 'antd'
import { watchSight } from '../shell/utilities/watchSight'
import { useEffect, useRef } from 'react'
import { useStore } from 'zustand'
import { LoadingRows } from '../shell/ui/page/LoadingRows'
import { StateNotice } from '../shell/ui/page/StateNotice'
import { useRetryOnline } from '../shell/useRetryOnline'
import type { PagedList } from './PagedList'
import css from './space.module.css'

/** Below the entries: it reads on before the user gets here, and says when that failed. */
export function ListEnd<Query, Entry>({ list }: { list: PagedList<Query, Entry> }) {
  const { entries, total, status } = useStore(list.state)
  const end = useRef<HTMLDivElement>(null)
  // False while a page loads, so the watch ends and starts anew afterwards. A page too short to
  // push the mark out of range thus leads to the next one.
  const hasMore = status === 'ready' && entries.length < total
  const count = entries.length
  useEffect(() => {
    if (!hasMore || !end.current) return
    return watchSight(end.current, ({ isIntersecting }) => isIntersecting && list.loadMore(), { rootMargin: '600px' })
  }, [hasMore, count, list])

  const retry = (): void => list.retry()
  useRetryOnline(status === 'failed', retry)
  if (status === 'failed' && count === 0)
    return <StateNotice kind="failed" title="没能加载" action={{ label: '重试', onClick: retry }} />
  if (status === 'failed')
    return (
      <p role="alert" className={css.failure}>
        没能加载最新的内容
        <Button size="small" onClick={retry}>
          重试
        </Button>
      </p>
    )
  return <div ref={end}>{status === 'loading' && count === 0 && <LoadingRows count={8} />}</div>
}
