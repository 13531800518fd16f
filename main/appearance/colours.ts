import { nativeTheme } from 'electron'

/** The colours that a window has before its page draws, and those of the system's window buttons. */
export function getWindowColours(): { background: string; symbols: string } {
  return nativeTheme.shouldUseDarkColors
    ? { background: '#141414', symbols: '#eeeeee' }
    : { background: '#ffffff', symbols: '#242424' }
}
