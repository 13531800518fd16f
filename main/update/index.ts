/*
 * Wires the update feature to a main window: it builds the installer and the manager, then
 * connects the pages' messages to the manager's methods. Both get the same `folder` and
 * `isTrusted`, so a package is saved in the folder that is later used to judge its path. The
 * result is a list of functions that undo all this.
 */
import { join } from 'node:path'
import { app } from 'electron'
import { configuration } from '../configuration'
import type { Feature } from '../mainWindow/Feature'
import { listen, programPage, programRoute } from '../messages'
import { isMissing } from '../platform'
import { openPanelLinksAsTabs } from '../sidePanel/panelLinks'
import { endUnasked, mayEnd } from '../startup/quit'
import { UpdateInstaller } from './UpdateInstaller'
import { UpdateManager } from './UpdateManager'
import { isTrustedUpdateUrl } from './updateRules'

/** The page must still hear that the installation has begun. */
const END_DELAY = 300

export const installUpdate: Feature = (window, tabs) => {
  // Where updates are missing no listener is registered, and there is nothing to undo.
  if (isMissing('updates')) return []
  const { environment, serviceOrigin } = configuration.pages
  // The origin of the service counts as a source of packages in development only; elsewhere
  // `configuration.updateHosts` has to suffice.
  const ownOrigin = environment === 'development' ? serviceOrigin : undefined
  const isTrusted = (address: string): boolean => isTrustedUpdateUrl(address, configuration.updateHosts, ownOrigin)
  const folder = (): string => join(app.getPath('downloads'), 'rerovuzuzu')
  const manager = new UpdateManager(window, new UpdateInstaller(folder, isTrusted), {
    folder,
    isTrusted,
    mayEnd,
    end: () => setTimeout(endUnasked, END_DELAY),
    followLinks: (page) => openPanelLinksAsTabs(tabs, page),
  })
  // Being ready, installing and hiding are accepted from the update page alone, while the other
  // messages may come from any page that passes `programPage`.
  const updatePage = programRoute('update')
  return [
    () => manager.dispose(),
    listen('update:show', programPage, (_message, info) => manager.show(info)),
    listen('update:create-window', programPage, (_message, info) => manager.create(info)),
    listen('update:download', programPage, (_message, info) => manager.download(info)),
    listen('update:cancel-download', programPage, () => manager.cancelDownload()),
    listen('update:ready', updatePage, () => manager.handleReady()),
    listen('update:install', updatePage, (_message, path) => manager.install(path)),
    listen('update:hide-window', updatePage, () => manager.hide()),
  ]
}
