/*
 * Shows the agents of one query as a grid of cards and loads further pages while one scrolls.
 * `useAgentList` holds the items and the state; an unseen marker behind the last card asks it for
 * more as soon as it comes near the window. Loading, failure and an empty result are drawn
 * differently depending on whether there are cards already. A search without a result may offer
 * recommended characters instead.
 */
import { Button } from 'antd'
import { watchSight } from '../shell/utilities/watchSight'
import { useEffect, useEffectEvent, useRef } from 'react'
import type { BotMarketItem } from '../../shared/service/agents'
import { Card } from '../shell/ui/page/Card'
import { Section } from '../shell/ui/page/Section'
import { StateNotice } from '../shell/ui/page/StateNotice'
import { Picture } from '../shell/ui/things/Picture'
import { type AgentQuery, keyOf } from './agentPages'
import css from './agents.module.css'
import { LoadingCards } from './LoadingCards'
import { MarketCard } from './MarketCard'
import { jumpMiravelBotCenter } from './specialAgents'
import { agentTexts as texts } from './texts'
import { useAgentList } from './useAgentList'

interface AgentGridProps {
  query: AgentQuery
  onOpen: (item: BotMarketItem) => void
}

/** So near to the end the next page is loaded. */
const AHEAD_PX = 125

/** A list of agents that goes on as one scrolls. */
export function AgentGrid({ query, onOpen }: AgentGridProps) {
  const { items, recommended, state, hasMore, loadMore } = useAgentList(query)
  const end = useRef<HTMLDivElement>(null)
  // An effect event calls the newest `loadMore` without being a dependency, so a new function
  // alone doesn't set the watch up again.
  const handleEnd = useEffectEvent(() => void loadMore())
  // Asks for the first page, once per mounting. A changed `query` doesn't run it again, which is
  // why `BotCenterPage` gives the grid a new key for each query.
  useEffect(() => handleEnd(), [])
  // The marker is watched only between two loads. After a failure it isn't, so the next attempt
  // waits for the retry button rather than repeating by itself.
  const waits = hasMore && state === 'ready'
  // The margin widens the watched area at its lower edge only: a marker 100 px below the edge of
  // `main` already counts as seen, one 130 px below doesn't. Each new page ends the old watch and
  // begins another.
  useEffect(() => {
    const element = end.current
    if (!element || !waits) return
    // a page may not reach the end of the window: each one looks again
    return watchSight(element, ({ isIntersecting }) => isIntersecting && handleEnd(), {
      root: element.closest('main'),
      rootMargin: `0px 0px ${AHEAD_PX}px`,
    })
  }, [waits, items])

  // Decides between the two looks of each state. With no cards, loading shows 8 placeholders and a
  // failure takes the whole place; with cards they stay, and 4 placeholders or a line with a retry
  // button follow them.
  const isEmpty = items.length === 0
  const grid = (
    <div className={css.grid}>
      {items.map((item) => (
        <MarketCard key={keyOf(item)} item={item} list={query.kind} onPress={() => onOpen(item)} />
      ))}
    </div>
  )
  // The marker at the end is drawn in every state, since the watch needs its element as soon as
  // the list is ready.
  return (
    <div className={css.list} aria-busy={state === 'loading'}>
      {!isEmpty && (query.kind === 'category' ? <Section title={texts.botTypeFeatured}>{grid}</Section> : grid)}
      {state === 'loading' && <LoadingCards count={isEmpty ? 8 : 4} titled={isEmpty && query.kind === 'category'} />}
      {state === 'failed' &&
        (isEmpty ? (
          <StateNotice
            kind="failed"
            title="没能加载智能体"
            action={{ label: '重试', onClick: () => void loadMore() }}
          />
        ) : (
          <p role="alert" className={css.more}>
            没能加载更多 <Button onClick={() => void loadMore()}>重试</Button>
          </p>
        ))}
      {state === 'ready' && isEmpty && <Nothing query={query} />}
      {state === 'ready' && isEmpty && recommended.length > 0 && query.kind === 'search' && (
        <Section title={`您可以试试以下与"${query.text}"相关的友伴:`}>
          <div className={css.grid}>
            {recommended.map((item) => (
              <Recommended key={keyOf(item)} item={item} onPress={() => onOpen(item)} />
            ))}
          </div>
        </Section>
      )}
      <div ref={end} />
    </div>
  )
}

/**
 * Lists of one's own and of favorites have their own words. A search or a category without agents
 * falls through to the hint to create one.
 */
function Nothing({ query }: { query: AgentQuery }) {
  if (query.kind === 'own') return <StateNotice kind="empty" title={texts.haveNoBotTip} />
  if (query.kind === 'favorites') return <StateNotice kind="empty" title="还没有已收藏的智能体，快去收藏一个吧！" />
  const handleCreate = (): void => jumpMiravelBotCenter({ operation: 'botcenter' })
  return (
    <StateNotice
      kind="empty"
      title="没有找到您想要的智能体"
      advice={
        <>
          前往
          <Button type="link" size="small" onClick={handleCreate}>
            创建
          </Button>
        </>
      }
    />
  )
}

/** A character that may suit who searched in vain. */
function Recommended({ item, onPress }: { item: BotMarketItem; onPress: () => void }) {
  // Either part of the last line may be missing. `Boolean` matters for `hotNum`: a bare 0 would be
  // drawn as the digit, while false draws nothing.
  const { personality, creator } = item
  return (
    <Card className={css.cover} onPress={onPress}>
      {personality?.cover && <Picture src={personality.cover} loading="lazy" />}
      <span className={css.plate}>
        <span>
          <strong>{personality?.agentName}</strong>
          <span className={css.line}>{personality?.description}</span>
          <span className={css.line}>
            {creator && `@${creator} `}
            {Boolean(personality?.hotNum) && `${personality?.hotNum} 人聊过`}
          </span>
        </span>
      </span>
    </Card>
  )
}
