/**
 * The screens, by the hash of a page's address. Each is loaded when it is first shown; only the title bar, which the
 * main window shows at once, belongs to the entry.
 */
import type { ComponentType } from 'react'
import { matchRoutes, type RouteObject } from 'react-router-dom'
import { fetched } from './shell/fetched'
import { loadKeptTexts } from './shell/state/textsAcrossReloads'
import { TitleBarPage } from './windows/titlebar'

/** `...screen(() => import('./agents/AgentCenter'), 'AgentCenter')` */
function screen<Name extends string>(load: () => Promise<Record<Name, ComponentType>>, name: Name) {
  const { Fetched, load: handle } = fetched(async () => (await load())[name])
  return { element: <Fetched />, handle }
}

async function openHome() {
  const texts = loadKeptTexts()
  const home = await import('./account/NewHome')
  await Promise.all([home.prepareHome(), texts])
  return home
}

export const routes: RouteObject[] = [
  { path: '/task-search', ...screen(() => import('./windows/taskSearch/TaskSearch'), 'default') },
  { path: '/guide', ...screen(() => import('./settings/guide/Guide'), 'Guide') },
  { path: '/bookmarks', ...screen(() => import('./space/Bookmarks'), 'Bookmarks') },
  { path: '/', element: <TitleBarPage /> },
  { path: '/settings', ...screen(async () => (await import('./settings')).loadSettings(), 'Settings') },
  { path: '/settings-panel', ...screen(() => import('./windows/account/AccountCard'), 'AccountCard') },
  { path: '/history-panel', ...screen(() => import('./history/HistoryWindow'), 'HistoryWindow') },
  { path: '/quickclient', ...screen(() => import('./windows/quickAsk/QuickClient'), 'QuickClient') },
  { path: '/screenshot', ...screen(() => import('./windows/capture/ScreenShot'), 'ScreenShot') },
  { path: '/update', ...screen(() => import('./windows/update/Update'), 'Update') },
  {
    path: '/desk',
    ...screen(openHome, 'NewHome'),
    children: [
      {
        ...screen(() => import('./desk/Desk'), 'Desk'),
        children: [
          { index: true, ...screen(() => import('./desk/WorkbenchDeskPage'), 'default') },
          { path: 'read', ...screen(() => import('./space/reading/OndrelReadPage'), 'OndrelReadPage') },
          { path: 'lite-bot', element: '特殊助手' },
        ],
      },
    ],
  },
  { path: '/botcenter', ...screen(() => import('./agents/BotCenterPage'), 'BotCenterPage') },
  { path: '/floating-ball', ...screen(() => import('./windows/floatingBall/FloatingBall'), 'FloatingBall') },
  { path: '/history', ...screen(() => import('./history/History'), 'History') },
  {
    path: '/downloadHistory',
    ...screen(() => import('./downloads/DownloadHistoryPage'), 'DownloadHistoryPage'),
  },
  { path: '/download-panel', ...screen(() => import('./downloads/DownloadPanel'), 'DownloadPanel') },
  { path: '/upload-panel', ...screen(() => import('./windows/uploads/UploadPanel'), 'UploadPanel') },
  { path: '/ai-chat-manager', ...screen(() => import('./windows/sidePanel/AIChatManager'), 'default') },
  { path: '/viewimg', ...screen(() => import('./windows/imageViewer/Quick'), 'Quick') },
  { path: '/offline', ...screen(() => import('./windows/offline/OfflinePage'), 'OfflinePage') },
  { path: '/full-screen', ...screen(() => import('./windows/fullScreen/FullScreenNotice'), 'FullScreenNotice') },
  { path: '/ban', ...screen(() => import('./account/suspension/Ban'), 'Ban') },
]

/**
 * Fetches the screens of an address side by side. React holds each screen that it has to wait for back for 300 ms, so
 * that placeholders don't flicker: on the way to the desk that would be three times.
 */
export async function loadScreens(path: string): Promise<void> {
  const loads = (matchRoutes(routes, path) ?? []).map(
    ({ route }) => route.handle as (() => Promise<unknown>) | undefined,
  )
  await Promise.all(loads.map(async (load) => load?.()))
}
