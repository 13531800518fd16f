import { Picture } from '../../shell/ui/things/Picture'
import css from './FeatureCards.module.css'
import type { FeatureCard, FeatureFunction } from './featureCardList'

export type FunctionClick = (card: FeatureCard, chosen?: FeatureFunction, index?: number) => void

interface FeatureCardsProps {
  cards: readonly FeatureCard[]
  visible: boolean
  onFunctionClick: FunctionClick
}

/** Each card opens as a whole, and each of its functions by itself. */
export function FeatureCards({ cards, visible, onFunctionClick }: FeatureCardsProps) {
  if (!visible) return null
  return (
    <ul className={css.cards} aria-label="智能助手">
      {cards.map((card) => (
        <li key={card.id} className={css.card}>
          <button type="button" className={css.title} onClick={() => onFunctionClick(card)}>
            {card.text}
          </button>
          {card.functions.map((one, index) => (
            <button
              key={one.text}
              type="button"
              className={css.function}
              onClick={() => onFunctionClick(card, one, index)}
            >
              {card.buttonsName !== 'resume_bot' && <FunctionPicture of={one} />}
              {one.text}
            </button>
          ))}
          {card.buttonsName === 'resume_bot' && card.icon && <Picture className={css.large} src={card.icon} />}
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
