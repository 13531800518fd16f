/*
 * Connects downloads with the session, the program's pages and the quitting of the application.
 * Each 'will-download' of the default session goes through `follow`, which refuses the file or
 * hands it to the manager, if need be with a question still open. The manager's changes go to the
 * listing pages, whose requests come back through the `answer` channels: the manager serves what
 * runs, the history what has ended.
 */
import { join } from 'node:path'
import {
  app,
  type BrowserWindow,
  clipboard,
  dialog,
  type DownloadItem,
  type Event,
  session,
  shell,
  type WebContents,
  type WebFrameMain,
} from 'electron'
import { configuration } from '../configuration'
import type { Feature } from '../mainWindow/Feature'
import { answer, anyPage, programPage, programRoute, safeSendToWebContents } from '../messages'
import { isBlank, whoDownloads } from '../network/askers'
import { isForUser } from '../network/hostLoads'
import { ownPages } from '../pages'
import { askBeforeQuit } from '../startup/quit'
import { createFileSaveResultTracker, isRegisteredSurfaceSender } from '../statistics'
import { JsonStore } from '../store/jsonStore'
import { ArtifactSaves } from './ArtifactSaves'
import { closeFileTab } from './closeFileTab'
import { DownloadHistory, exists } from './DownloadHistory'
import { createDownloadPanel } from './downloadPanel'
import { DownloadWindowManager } from './DownloadWindowManager'
import { SiteDownloads } from './SiteDownloads'

/**
 * Asked anew for each message, so pages may open and close in between.
 */
const listingPages = () => ownPages('download-panel', 'downloadHistory', 'settings')

export const installDownloads: Feature = (window, tabs) => {
  const { environment, serviceOrigin } = configuration.pages
  const history = new DownloadHistory(new JsonStore(join(app.getPath('userData'), 'downloads.json')))
  const panel = createDownloadPanel(window)
  // Building it already lists what an earlier start left under way, so the history must be there
  // first.
  const manager = new DownloadWindowManager({
    folder: () => app.getPath('downloads'),
    history,
    onChanged: (record) => {
      for (const page of listingPages()) safeSendToWebContents(page, 'download:changed', record)
      if (record.state === 'completed') panel.appear()
    },
  })
  const tellHistory = (): void => {
    for (const page of listingPages()) safeSendToWebContents(page, 'download:history-changed')
  }
  const saves = new ArtifactSaves({
    mayAsk: isRegisteredSurfaceSender,
    // A dialog closed without a choice gives an empty path, which `||` turns into undefined; `??`
    // would let it through.
    askPath: async (name) => (await dialog.showSaveDialog(window, { defaultPath: name })).filePath || undefined,
    trackResult: createFileSaveResultTracker,
    ownOrigin: environment === 'development' ? serviceOrigin : undefined,
  })
  const sites = new SiteDownloads((site) => mayGoOnSaving(window, site))
  const follow = (event: Event, item: DownloadItem, page: WebContents | null, frame: WebFrameMain | null): void => {
    const save = saves.take(item, page)
    // The judge comes last because asking it counts the file against the site, which mustn't
    // happen to a file that is allowed anyway.
    const isAllowed =
      !page ||
      save !== undefined ||
      isBegunByHost(item, page) ||
      sites.judge(page, whoDownloads(page, item, frame), item)
    // The shell heeds `preventDefault` only during the event, so nothing here may be awaited; a
    // file with an open question is tracked and held instead. Without a press, a site's first file
    // gives true, its second a promise, and a third that comes before the answer gives false.
    if (isAllowed === false) return event.preventDefault()
    panel.appear() // else people click again, and get two files
    manager.track(item, save, isAllowed === true ? undefined : isAllowed)
    closeFileTab(tabs, item, page)
  }
  session.defaultSession.on('will-download', follow)

  return [
    () => void session.defaultSession.off('will-download', follow),
    () => manager.dispose(),
    () => panel.dispose(),
    askBeforeQuit(() => mayBreakOff(manager.getDownloads().length)),
    // it judges the sender itself, twice, and has an error text of its own
    answer('download:save-artifact', anyPage, (request, artifact) => saves.save(request, artifact)),
    answer('download:list', programPage, () => manager.getDownloads()),
    answer('download:history', programPage, (_request, most) => history.list().slice(0, most)),
    answer('download:check-files', programPage, async () => {
      // Told only when a mark has changed, so a page that checks again on hearing of it comes to
      // rest.
      if (await history.checkFiles()) tellHistory()
    }),
    answer('download:clear-history', programPage, () => {
      history.clear()
      tellHistory()
      return { success: true }
    }),
    answer('download:delete', programPage, (_request, id) => {
      history.delete(id)
      tellHistory()
      return { success: true }
    }),
    answer('download:pause', programPage, (_request, id) => manager.pauseDownload(id)),
    answer('download:resume', programPage, (_request, id) => manager.resumeDownload(id)),
    answer('download:cancel', programPage, (_request, id) => manager.cancelDownload(id)),
    answer('download:open-folder', programPage, (_request, id) => {
      // For a running download this is its part file, as nothing may lie at `savePath` yet.
      // Success means that a place is known, not that a file was found there.
      const path = manager.placeOf(id)
      if (path) shell.showItemInFolder(path)
      return { success: path !== undefined }
    }),
    answer('download:open-file', programPage, async (_request, id) => {
      const record = manager.find(id)
      // `openPath` resolves to an error text, which is empty when the file was opened.
      return { success: record?.state === 'completed' && (await shell.openPath(record.savePath)) === '' }
    }),
    answer('download:file-exists', programPage, async (_request, id) => {
      const record = manager.find(id)
      // Another file may have taken the name since, and would pass for the cancelled one.
      if (!record || (record.isUserCancelled && record.fileDeleted)) return false
      // This tells whether a mark has changed, not whether the file is there, and passes over what
      // isn't completed; so the disk is asked once more below.
      if (await history.checkFiles([id])) tellHistory()
      return exists(record.savePath)
    }),
    answer('download:copy-link', programPage, async (_request, text) => {
      await clipboard.writeText(String(text))
      return { success: true }
    }),
    answer('download:hide-panel', programRoute('download-panel'), () => panel.hide()),
    answer('download:panel-height', programRoute('download-panel'), (_request, listed) => panel.fit(Number(listed))),
  ]
}

/**
 * The host follows links of own pages in a new tab, and addresses that the user gives it. Where a site goes back in its
 * history the shell names nobody, either.
 */
const isBegunByHost = (item: DownloadItem, page: WebContents): boolean =>
  item.getInitiatorOrigin() === '' &&
  (isBlank(page.mainFrame.url) || isForUser(page, item.getURLChain()[0] ?? item.getURL()))

async function mayGoOnSaving(window: BrowserWindow, site: string): Promise<boolean> {
  // Enter and Escape both mean no, by `defaultId` and `cancelId`; a yes is 1, the place of '允许'
  // among the buttons.
  const { response } = await dialog.showMessageBox(window, {
    type: 'question',
    message: '这个网站想再下载文件，要允许吗？',
    detail: `来源网站：${site || '未知来源'}\n\n您没有在网页中点击下载。`,
    buttons: ['禁止', '允许'],
    defaultId: 0,
    cancelId: 0,
  })
  return response === 1
}

/**
 * `running` also counts paused downloads and those that wait for the user's answer. Closing the
 * dialog counts as going on with them, since `cancelId` is 0 and only 1 means '退出'.
 */
async function mayBreakOff(running: number): Promise<boolean> {
  if (running === 0) return true
  const { response } = await dialog.showMessageBox({
    type: 'question',
    message: `还有 ${running} 个文件没有下载完，要退出吗？`,
    detail: '退出后，这些文件需要重新下载。',
    buttons: ['继续下载', '退出'],
    defaultId: 0,
    cancelId: 0,
  })
  return response === 1
}
