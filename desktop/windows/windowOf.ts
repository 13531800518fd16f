/*
 * Goes from page contents to the root of their view, then to the window that lists this root among
 * its pages.
 */
import type { WebContents } from '../contents/webContents'
import { BaseWindow } from './baseWindow'
import { findView } from './webContentsView'

/** The window that a page lies in. */
export function windowOf(contents: WebContents): BaseWindow | undefined {
  const root = findView(contents)?.root
  return BaseWindow.getAllWindows().find(({ pages }) => root !== undefined && pages.includes(root))
}
