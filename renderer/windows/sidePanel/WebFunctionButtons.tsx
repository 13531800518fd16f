/*
 * Draws a button for each entry of QUICK_ACTIONS and hands the pressed one's key to the owner.
 */
import { QUICK_ACTIONS, type QuickAction } from './AiChatPanel'
import css from './AiChatAskBox.module.css'

interface WebFunctionButtonsProps {
  onButtonClick: (id: QuickAction) => void
}

/**
 * Object.keys gives plain strings, hence the cast; buttons follow the order of the entries.
 */
const ids = Object.keys(QUICK_ACTIONS) as QuickAction[]

/** What can be done with the page beside the panel. */
export const WebFunctionButtons = ({ onButtonClick }: WebFunctionButtonsProps) => (
  <div className={css.quickActions}>
    {ids.map((id) => (
      <button key={id} type="button" title={QUICK_ACTIONS[id]} onClick={() => onButtonClick(id)}>
        {QUICK_ACTIONS[id]}
      </button>
    ))}
  </div>
)
