import { Picture } from '../../shell/ui/things/Picture'
import css from './FeatureCards.module.css'
import type { FeatureCard, FeatureFunction } from './featureCardList'

export type FunctionClick = (card: FeatureCard, chosen?: FeatureFunction, index?: number) => void

interface FeatureCardsProps {
  cards: readonly FeatureCard[]
  visible: boolean
  onFunctionClick: FunctionClick
}

/** As many as a card has room for; the card itself leads to all. */
const MOST_FUNCTIONS = 4

/** Each card opens as a whole, and each of its functions by itself. */
export function FeatureCards({ cards, visible, onFunctionClick }: FeatureCardsProps) {
  if (!visible) return null
  return (
    <ul className={css.cards} aria-label="智能助手">
      {cards.map((card, position) => (
        // several may be of one kind
        <li key={position} className={css.card}>
          <button type="button" className={css.title} onClick={() => onFunctionClick(card)}>
            {card.text}
          </button>
          <div className={css.functions}>
            {card.functions.slice(0, MOST_FUNCTIONS).map((one, index) => (
              <button
                key={one.text}
                type="button"
                className={css.function}
                onClick={() => onFunctionClick(card, one, index)}
              >
                <FunctionPicture of={one} />
                {one.text}
              </button>
            ))}
          </div>
        </li>
      ))}
    </ul>
  )
}

function FunctionPicture({ of: { icon, backgroundImageUrl, text } }: { of: FeatureFunction }) {
  const address = icon || backgroundImageUrl
  return (
    <span className={css.picture} aria-hidden="true">
      {address ? <Picture src={address} /> : Array.from(text)[0]}
    </span>
  )
}
