import { ask } from '../shell/host'

/** Shows what was opened in the main window. A tab that holds the settings has made room already. */
export const leaveSettings = (): void => void ask('feature-window:close-settings').catch(() => {})
