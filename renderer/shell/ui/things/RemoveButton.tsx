import { Icon } from '../marks/Icon'
import css from './RemoveButton.module.css'

interface RemoveButtonProps {
  /** Its name, and its tooltip. */
  label: string
  disabled?: boolean
  onClick: () => void
}

/** Takes a picture away, from the picture's upper right corner. */
export const RemoveButton = ({ label, ...button }: RemoveButtonProps) => (
  <button type="button" className={css.remove} aria-label={label} title={label} {...button}>
    <Icon name="close" size={12} />
  </button>
)
