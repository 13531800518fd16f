import css from './agents.module.css'
import { agentTexts } from './texts'

/** Grey cards in place of those that come. */
export const LoadingCards = ({ count = 9 }: { count?: number }) => (
  <div role="status" aria-label={agentTexts.botcenterLoading} className={`${css.grid} ${css.loading}`}>
    {Array.from({ length: count }, (_, index) => (
      <i key={index} />
    ))}
  </div>
)
