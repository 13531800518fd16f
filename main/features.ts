/** What lives in and beside the main window. Each feature installs itself; a new one is a line in this list. */
import { installBookmarks } from './bookmarks/requests'
import { installCapture } from './capture'
import { installConnection } from './connection'
import { installDownloads } from './downloads'
import { installFeatureWindows } from './featureWindows/featureWindows'
import { installFloatingBall } from './floatingBall'
import { installImageViewer } from './imageViewer'
import type { Feature } from './mainWindow/Feature'
import { installMenuPanels } from './menuPanels'
import { installWindowRequests } from './mainWindow/requests'
import { installQuickAsk } from './quickAsk'
import { installQuickToolRequests } from './quickTools/requests'
import { installSession } from './session/requests'
import { installSidePanel } from './sidePanel'
import { installTabs } from './tabs'
import { installFullScreenNotice } from './tabs/fullScreenNotice'
import { installTaskSearch } from './taskSearch/taskSearchWindow'
import { installUpdate } from './update'
import { installUploads } from './uploads'
import { installDeskRelays } from './workbench/deskRelays'
import { installTitleBarRelays } from './workbench/titleBarRelays'

/**
 * The list holds the functions themselves, and this module calls none of them. The type holds each
 * one to the same shape: installFeatureWindows, for one, takes the main window and the tabs and
 * returns an array with what listen() and answer() gave it and a function that destroys its
 * windows. An import without an entry here doesn't put a feature on the list.
 */
export const features: Feature[] = [
  installWindowRequests,
  installTabs,
  installSidePanel,
  installFullScreenNotice,
  installConnection,
  installSession,
  installBookmarks,
  installDownloads,
  installUploads,
  installMenuPanels,
  installTitleBarRelays,
  installDeskRelays,
  installQuickToolRequests,
  installQuickAsk,
  installCapture,
  installImageViewer,
  installFloatingBall,
  installUpdate,
  installTaskSearch,
  installFeatureWindows,
]
