export { pageFontOffset } from './fontSize'
export { mountDesktopPreferences } from './mount'
export { setDesktopPreference, useDesktopPreferences } from './store'
