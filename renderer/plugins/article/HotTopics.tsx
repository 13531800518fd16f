/*
 * Lists current topics and reports the one that is clicked. The list loads on mount, and again by
 * the button in the header or the retry after a failure, all through one throttled function.
 * Topics that are already there stay visible when a later load fails, with a line above them;
 * without any, the failure fills their place.
 */
import { Button } from 'antd'
import { throttle } from 'lodash-es'
import { useEffect, useState } from 'react'
import type { HotTopic } from '../../../shared/service/plugins'
import { FailureLine } from '../../answers'
import { Icon } from '../../shell/ui/marks/Icon'
import { LoadingRows } from '../../shell/ui/page/LoadingRows'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import { Row, RowList } from '../../shell/ui/rows/Row'
import css from './article.module.css'
import { loadHotTopics } from './loadHotTopics'

const PAUSE_MS = 1000
/** Swedish times read 2026-01-31 08:05:00. */
const ISO_LIKE = 'sv'

interface HotTopicsProps {
  /** An article about one of them is being prepared. */
  isCreating: boolean
  /**
   * Stays clickable while an article is being prepared; the dialog that receives the topic ignores
   * it then.
   */
  onPick: (topic: HotTopic) => void
}

/** What is being talked about now: a click writes an article about it. */
export function HotTopics({ isCreating, onPick }: HotTopicsProps) {
  // Undefined until the first load succeeds, which differs from an empty list: the first shows
  // loading rows or the failure, the second an empty list.
  const [topics, setTopics] = useState<HotTopic[]>()
  const [isFailed, setFailed] = useState(false)
  // Made once, as a new throttle on each render would forget the last call. The first click acts
  // at once and later ones within the pause are dropped: of clicks at 0, 300 and 900 ms, one
  // loads.
  const [load] = useState(() =>
    throttle(
      () => {
        setFailed(false)
        loadHotTopics().then(setTopics, (error: unknown) => {
          console.warn('The hot topics were not loaded', error)
          setFailed(true)
        })
      },
      PAUSE_MS,
      { trailing: false },
    ),
  )
  useEffect(() => load(), [load])

  // The first topic's time stands for the whole list.
  const since = topics?.[0]?.createTime
  return (
    <section className={css.hot} aria-busy={isCreating}>
      <header>
        <strong>实时热点 一点即写</strong>
        {since !== undefined && <time>{new Date(since).toLocaleString(ISO_LIKE)}</time>}
        <Button type="text" icon={<Icon name="reload" size={16} />} disabled={isCreating} onClick={() => load()}>
          换一批
        </Button>
      </header>
      {isCreating && <p role="status">创作中...</p>}
      {isFailed && topics && <FailureLine text="热点没能加载，请重试" />}
      {isFailed && !topics && (
        <StateNotice kind="failed" title="热点没能加载" action={{ label: '重试', onClick: () => load() }} />
      )}
      {!topics && !isFailed && <LoadingRows label="正在获取实时热点..." />}
      {topics && (
        <RowList>
          {topics.map((topic) => (
            <Row
              key={topic.id}
              icon={<Icon name="flame" />}
              title={topic.title}
              note={topic.source}
              onOpen={() => onPick(topic)}
            />
          ))}
        </RowList>
      )}
    </section>
  )
}
