/*
 * Loads the recommended sections of one category, takes out blocked items and sections left
 * without any, and shows the rest as titled grids of cards. Until there is a value the empty
 * default draws nothing, so the list below stands alone. A failure puts a short notice with a
 * retry button in this place only. A press on a card hands the whole item to `onOpen`.
 */
import { Button } from 'antd'
import type { BotMarketItem } from '../../shared/service/agents'
import type { Id } from '../../shared/service/endpoint'
import { Section } from '../shell/ui/page/Section'
import { keyOf, withoutEmpty } from './agentPages'
import { getRecommendedOfType } from './agentsApi'
import css from './agents.module.css'
import { MarketCard } from './MarketCard'
import { useLoaded } from '../shell/useLoaded'

interface RecomendSectionProps {
  typeKey: Id
  onOpen: (item: BotMarketItem) => void
}

/** What the service recommends of one category, above the list that has everything. */
export function RecomendSection({ typeKey, onOpen }: RecomendSectionProps) {
  const {
    value: sections = [],
    isFailed,
    retry,
  } = useLoaded(async () => withoutEmpty(await getRecommendedOfType(typeKey)))
  if (isFailed) {
    return (
      <p role="alert" className={css.more}>
        没能加载推荐 <Button onClick={retry}>重试</Button>
      </p>
    )
  }
  return sections.map(({ title, botDetails = [] }, index) => (
    <div key={index} className={css.list}>
      <Section title={title}>
        <div className={css.grid}>
          {botDetails.map((item) => (
            <MarketCard key={keyOf(item)} item={item} list="category" onPress={() => onOpen(item)} />
          ))}
        </div>
      </Section>
    </div>
  ))
}
