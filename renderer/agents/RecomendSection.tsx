import type { BotMarketItem } from '../../shared/service/agents'
import type { Id } from '../../shared/service/endpoint'
import { Section } from '../shell/ui/Section'
import { keyOf, withoutEmpty } from './agentPages'
import { getRecommendedOfType } from './agentsApi'
import css from './agents.module.css'
import { MarketCard } from './MarketCard'
import { useLoaded } from '../shell/useLoaded'

interface RecomendSectionProps {
  typeKey: Id
  onOpen: (item: BotMarketItem) => void
}

/** What the service recommends of one category. Without it the list below has everything all the same. */
export function RecomendSection({ typeKey, onOpen }: RecomendSectionProps) {
  const { value: sections = [] } = useLoaded(async () => withoutEmpty(await getRecommendedOfType(typeKey)))
  return sections.map(({ title, botDetails }, index) => (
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
