import { dialog, session } from 'electron'
import { configuration } from '../configuration'
import type { Feature } from '../mainWindow/Feature'
import { answer, anyPage } from '../messages'
import { createFileSaveResultTracker, isRegisteredSurfaceSender } from '../statistics'
import { ArtifactSaves } from './ArtifactSaves'

export const installDownloads: Feature = (window) => {
  const { environment, serviceOrigin } = configuration.pages
  const saves = new ArtifactSaves({
    mayAsk: isRegisteredSurfaceSender,
    askPath: async (name) => (await dialog.showSaveDialog(window, { defaultPath: name })).filePath || undefined,
    trackResult: createFileSaveResultTracker,
    ownOrigin: environment === 'development' ? serviceOrigin : undefined,
  })
  const follow = (_event: unknown, ...[item, page]: Parameters<ArtifactSaves['take']>): void => saves.take(item, page)
  session.defaultSession.on('will-download', follow)
  return [
    () => void session.defaultSession.off('will-download', follow),
    // it judges the sender itself, twice, and has an error text of its own
    answer('download:save-artifact', anyPage, (request, artifact) => saves.save(request, artifact)),
  ]
}
