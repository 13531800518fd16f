import { Icon, type IconName } from '../marks/Icon'
import css from './MenuEntry.module.css'

interface MenuEntryProps {
  icon: IconName
  label: string
  disabled?: boolean
  /** For what stays chosen. */
  pressed?: boolean
  onClick: () => void
}

/** For menus that hold more than antd's can, such as `MoreActionsMenu`. */
export const MenuEntry = ({ icon, label, disabled, pressed, onClick }: MenuEntryProps) => (
  <button type="button" className={css.entry} aria-pressed={pressed} disabled={disabled} onClick={onClick}>
    <Icon name={icon} size={16} />
    {label}
  </button>
)
