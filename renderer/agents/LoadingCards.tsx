import css from './agents.module.css'
import { agentTexts } from './texts'

interface LoadingCardsProps {
  count?: number
  /** Three large ones come first. */
  covers?: boolean
  /** The cards come under a title. */
  titled?: boolean
}

/** Grey cards in place of those that come. */
export const LoadingCards = ({ count = 8, covers, titled }: LoadingCardsProps) => (
  <div role="status" aria-label={agentTexts.botcenterLoading} className={css.loading}>
    {covers && (
      <div className={css.covers}>
        <i />
        <i />
        <i />
      </div>
    )}
    {titled && <b />}
    <div className={css.grid}>
      {Array.from({ length: count }, (_, index) => (
        <i key={index} />
      ))}
    </div>
  </div>
)
