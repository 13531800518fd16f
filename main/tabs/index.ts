import type { Feature } from '../mainWindow/Feature'
import { notifyNavigationStateChanged, updateTabNavigationHistory } from './navigationState'
import { setupNavigationHandlers } from './navigationRequests'
import { followDeskLink } from './openRequests'
import { followPageKeys } from './pageControls'
import { followPage, stopFollowingPage } from './pageEvents'
import { setupTabHandlers } from './tabRequests'

/** Keeps the tabs in step with their pages, and answers what pages ask of them. */
export const installTabs: Feature = (window, tabs) => {
  tabs.on('created', (tab) => {
    updateTabNavigationHistory(tab, tab.url)
    followPage(tabs, tab)
  })
  tabs.on('activated', ({ id }) => setTimeout(() => notifyNavigationStateChanged(tabs, id), 50))
  tabs.on('deskLink', (query) => void followDeskLink(tabs, query))
  tabs.on('closing', ({ page }) => stopFollowingPage(page))
  followPageKeys(tabs, window.webContents)
  return [...setupTabHandlers(tabs), ...setupNavigationHandlers(tabs)]
}
