import { FileSpacePanel } from './FileSpacePanel'

/** The personal space in a tab of its own. */
export const Bookmarks = () => (
  <main style={{ height: '100%' }}>
    <FileSpacePanel active isPage />
  </main>
)
