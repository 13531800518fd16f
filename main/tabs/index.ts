/*
 * Connects the tab manager's events with the modules that act on them. A new tab is recorded and
 * followed, an activated one has its state sent to the title bar, and a closing one is no longer
 * followed. What registering the requests gives back is returned in one list.
 */
import type { Feature } from '../mainWindow/Feature'
import { notifyNavigationStateChanged, updateTabNavigationHistory } from './navigationState'
import { setupNavigationHandlers } from './navigationRequests'
import { followDeskLink } from './openRequests'
import { followPageKeys } from './pageControls'
import { followPage, stopFollowingPage } from './pageEvents'
import { setupTabHandlers } from './tabRequests'
import { keepUnansweredForms } from './unansweredForms'

/** Keeps the tabs in step with their pages, and answers what pages ask of them. */
export const installTabs: Feature = (window, tabs) => {
  tabs.on('created', (tab) => {
    updateTabNavigationHistory(tab, tab.url)
    followPage(tabs, tab)
    keepUnansweredForms(tabs, tab)
  })
  tabs.on('activated', (tab) => {
    setTimeout(() => notifyNavigationStateChanged(tabs, tab.id), 50)
    tab.tellWhenSeen?.()
    // Cleared after its call, so that a later activation doesn't repeat it.
    tab.tellWhenSeen = undefined
  })
  tabs.on('deskLink', (query) => void followDeskLink(tabs, query))
  tabs.on('closing', ({ page }) => stopFollowingPage(page))
  followPageKeys(tabs, window.webContents)
  return [...setupTabHandlers(tabs), ...setupNavigationHandlers(tabs)]
}
