export { pageFontOffset } from './fontSize'
export { mountDesktopPreferences, openConversationLink } from './mount'
export { setDesktopPreference, useDesktopPreferences } from './store'
