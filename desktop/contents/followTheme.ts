import { nativeTheme } from '../system/nativeTheme'
import { WebContents } from './webContents'

/** Pages see at once when the person's colours change. */
export const followTheme = (): void =>
  void nativeTheme.on('updated', () => {
    for (const { surface } of WebContents.getAllWebContents()) surface.updateTheme()
  })
