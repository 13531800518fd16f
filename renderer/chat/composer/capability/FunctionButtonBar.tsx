/*
 * Draws the capabilities that can be chosen for the next question, either as chips or as menu
 * entries, and a control to drop the chosen one. What is chosen is read from buttonsInfo and never
 * kept here: a click hands the operation to onChoose, and clearing goes through leaveCapability,
 * which changes the draft. Both components follow the atom, so they show a change made elsewhere
 * too. The choices are disabled while an answer runs.
 */
import { useAtomValue } from 'jotai'
import { buttonsInfo, chipLabelOf, COMPOSER_CAPABILITIES, GENERAL } from '../../../conversation'
import { useIsAnswering } from '../../../conversationList'
import { Icon } from '../../../shell/ui/marks/Icon'
import { MenuEntry } from '../../../shell/ui/composer/MenuEntry'
import css from './FunctionButtonBar.module.css'
import { leaveCapability } from './leaveCapability'
import type { CapabilityOperation } from './wishes'

interface FunctionButtonBarProps {
  /** As entries of the composer's menu. */
  menu?: boolean
  onChoose: (operation: CapabilityOperation) => void
}

/** What the next question may be besides a plain one. */
export function FunctionButtonBar({ menu = false, onChoose }: FunctionButtonBarProps) {
  const chosen = useAtomValue(buttonsInfo).buttonsName
  const disabled = useIsAnswering()
  const capabilities = withChosen(chosen)
  // False for a plain question, and also when withChosen adds nothing for the chosen name, so the
  // clear control appears only beside a pressed entry.
  const hasChosen = capabilities.some(({ buttonsName }) => buttonsName === chosen)
  return (
    <div role="group" aria-label="对话能力" className={menu ? css.menu : css.chips}>
      {capabilities.map(({ buttonsName, text, icon }) => {
        // Shared by both forms, so that a chip and a menu entry behave alike. No force is passed,
        // so chooseCapability checks for a running answer before it changes anything.
        const state = { disabled, pressed: buttonsName === chosen, onClick: () => onChoose({ buttonsName, text }) }
        if (menu) return <MenuEntry key={buttonsName} icon={icon} label={text} {...state} />
        return (
          <button
            key={buttonsName}
            type="button"
            className={css.chip}
            aria-pressed={state.pressed}
            disabled={disabled}
            onClick={state.onClick}
          >
            <Icon name={icon} size={18} />
            {text}
          </button>
        )
      })}
      {hasChosen &&
        (menu ? (
          <MenuEntry icon="close" label="清除对话能力" onClick={() => leaveCapability(true)} />
        ) : (
          <button type="button" className={css.clear} aria-label="清除对话能力" onClick={() => leaveCapability(false)}>
            <Icon name="close" size={16} />
          </button>
        ))}
    </div>
  )
}

/** Beside the menu of a conversation that has questions: what the next one goes with. */
export function ChosenCapability({ onLeft }: { onLeft: () => void }) {
  const chosen = useAtomValue(buttonsInfo).buttonsName
  const disabled = useIsAnswering()
  const text = chipLabelOf(chosen)
  if (!text || chosen === GENERAL) return null
  return (
    <button
      type="button"
      className={css.chip}
      data-chosen
      aria-label={`取消${text}`}
      title={`取消${text}`}
      disabled={disabled}
      onClick={() => {
        // True because this button stands in a conversation with questions: a lasting capability
        // can then only be left by starting a new conversation, into which the draft is taken.
        leaveCapability(true)
        onLeft()
      }}
    >
      {text}
      <Icon name="close" size={12} />
    </button>
  )
}

/** One that was asked for elsewhere stands beside the offered ones as long as it is chosen. */
function withChosen(chosen: string): typeof COMPOSER_CAPABILITIES {
  const text = chipLabelOf(chosen)
  const isOffered = COMPOSER_CAPABILITIES.some(({ buttonsName }) => buttonsName === chosen)
  // The shared list is returned as it is unless the chosen name has a label, isn't offered already
  // and isn't GENERAL; otherwise a copy with one more entry is made, so the shared list is never
  // changed.
  if (!text || isOffered || chosen === GENERAL) return COMPOSER_CAPABILITIES
  return [...COMPOSER_CAPABILITIES, { buttonsName: chosen, text, icon: 'skills' }]
}
