/** Signing in and out. Windows that end with the session follow the identity by themselves. */
import { type WebContents, webContents } from 'electron'
import { showDeskWindow } from '../mainWindow/bringForward'
import type { Feature } from '../mainWindow/Feature'
import { answer, listen, ownPage, programPage, programRoute, safeSendToWebContents } from '../messages'
import { addressOf, ownPages } from '../pages'
import { mayLeave } from '../startup/askPages'
import { scheduleLoginSuccessTrack } from '../statistics'
import { mainStore } from '../store/mainStore'
import type { BrowserManager } from '../tabs/BrowserManager'
import { type BrowserTab, isOwnTab } from '../tabs/BrowserTab'
import { openHome } from '../tabs/openRequests'
import { forgetTextsOfAccount } from '../typedTexts'
import { releasePage } from '../windows/askBeforeLeaving'
import { sendToHomePage } from '../workbench/homePage'
import { IDENTITY_KEYS, watchIdentity } from './identity'

export const installSession: Feature = (window, tabs) => {
  const fromDeskOrSettings = programRoute('desk', 'settings', 'settings-panel')
  const denied = 'feature_window_denied'
  const tellUserInfoChanged = (): void => {
    for (const page of [window.webContents, ...ownPages('settings', 'settings-panel')]) {
      safeSendToWebContents(page, 'session:user-info-changed')
    }
  }

  return [
    watchIdentity(() => {
      for (const page of ownPages()) safeSendToWebContents(page, 'session:changed')
    }),
    // from then on the identity goes with the requests of every own page
    listen('session:signed-in', ownPage, (_message, session) => {
      const { ssoSessionId, account_id } = session
      const isNew = mainStore.get('ssoSessionId') !== ssoSessionId || mainStore.get('account_id') !== account_id
      sendToHomePage('session:identity', session)
      safeSendToWebContents(window.webContents, 'session:sign-in-success')
      mainStore.set('ssoSessionId', ssoSessionId)
      mainStore.set('account_id', account_id)
      if (isNew) scheduleLoginSuccessTrack()
    }),
    answer('session:clear', programPage, () => {
      for (const key of IDENTITY_KEYS) mainStore.delete(key)
      return { success: true, clearedKeys: [...IDENTITY_KEYS] }
    }),
    answer(
      'session:sign-out',
      fromDeskOrSettings,
      async ({ sender }) => {
        await askAndSignOut(tabs, sender, '退出登录')
      },
      denied,
    ),
    answer('session:sign-in-again', programPage, async ({ sender }) => {
      if (await askAndSignOut(tabs, sender, '重新登录')) showDeskWindow()
    }),
    listen('session:tell-on-desk', programPage, async () => {
      showDeskWindow()
      await openHome(tabs, 'reload')
    }),
    answer(
      'session:account-deleted',
      fromDeskOrSettings,
      ({ sender }, account) => {
        forgetTextsOfAccount(account)
        return signOut(tabs, sender, IDENTITY_KEYS)
      },
      denied,
    ),
    listen('session:reload-pages', ownPage, () => {
      for (const { id } of ownTabs(tabs)) tabs.refreshTab(id)
      tellUserInfoChanged()
    }),
    listen('session:avatar-changed', ownPage, () => {
      sendToHomePage('session:user-info-changed')
      tellUserInfoChanged()
    }),
    listen('session:memory-switched', programPage, ({ sender }, switches) => {
      for (const page of ownPages())
        if (page !== sender) safeSendToWebContents(page, 'session:memory-switches', switches)
    }),
  ]
}

/** What the user does on other sites goes on. */
const ownTabs = ({ tabs }: BrowserManager): BrowserTab[] => tabs.filter(isOwnTab)

/** Whatever ends or is loaded again with the session: the pages of own tabs, and all that stand in windows. */
const pagesOfSession = (tabs: BrowserManager): WebContents[] =>
  webContents.getAllWebContents().filter((page) => {
    const tab = tabs.getTabByWebContentsId(page.id)
    return addressOf(page) !== '' && (!tab || isOwnTab(tab))
  })

/** Answers whether the user let it. All are asked while somebody is signed in: whoever stays can go on. */
async function askAndSignOut(tabs: BrowserManager, asking: WebContents, purpose: string): Promise<boolean> {
  if (!(await mayLeave(pagesOfSession(tabs), purpose))) return false
  await signOut(tabs, asking, ['ssoSessionId'])
  return true
}

/** A page beside the desk that asked for it ends with the session, as windows do. */
async function signOut(
  tabs: BrowserManager,
  asking: WebContents,
  forgotten: ReadonlyArray<(typeof IDENTITY_KEYS)[number]>,
): Promise<void> {
  for (const page of pagesOfSession(tabs)) releasePage(page)
  for (const key of forgotten) mainStore.set(key, '')
  const asked = tabs.getTabByWebContentsId(asking.id)
  await openHome(tabs, 'reload')
  if (asked && asked !== tabs.getHomeTab()) tabs.closeTab(asked.id)
  for (const { id } of ownTabs(tabs)) if (id !== tabs.getActiveTabId()) tabs.refreshTab(id)
  safeSendToWebContents(tabs.mainWindow.webContents, 'session:user-info-changed')
}
