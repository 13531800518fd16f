import type { MenuProps } from 'antd'

type Choice = Parameters<NonNullable<MenuProps['onClick']>>[0]

/**
 * For the choice of a menu's entry. The Enter that makes it would else press what gets the focus by that, too: a button
 * of the dialog that opens, or the menu's own again.
 */
export const endMenuKey = ({ domEvent }: Choice): void => domEvent.preventDefault()
