import type { ReactNode, Ref } from 'react'
import { Icon, type IconName } from '../marks/Icon'
import css from './SideNavigation.module.css'

interface SideNavigationProps {
  label: string
  ref?: Ref<HTMLElement>
  children: ReactNode
}

/** The column at the left of a page that has several sections: `NavigationEntry`s, under an `h2` where they form groups. */
export const SideNavigation = ({ label, ref, children }: SideNavigationProps) => (
  <nav ref={ref} aria-label={label} className={css.navigation}>
    {children}
  </nav>
)

interface NavigationEntryProps {
  icon: IconName
  title: string
  isCurrent: boolean
  /** Something there is new to the user. */
  isNew?: boolean
  onOpen: () => void
}

export const NavigationEntry = ({ icon, title, isCurrent, isNew, onOpen }: NavigationEntryProps) => (
  <button type="button" className={css.entry} aria-current={isCurrent ? 'page' : undefined} onClick={onOpen}>
    <Icon name={icon} />
    <span>{title}</span>
    {isNew && <i className={css.dot} role="img" aria-label="新" />}
  </button>
)
