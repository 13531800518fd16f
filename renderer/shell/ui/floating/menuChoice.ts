import type { MenuProps } from 'antd'

/**
 * For the entries of a menu. The Enter that chooses one would else press what gets the focus by that: a button of the
 * dialog that opens, or the menu's own again.
 */
export const menuChoice =
  (choose: (key: string) => void): NonNullable<MenuProps['onClick']> =>
  ({ key, domEvent }) => {
    domEvent.preventDefault()
    choose(key)
  }
