/** The files of a task in the folders in which the task keeps them. */
import { fieldOf, type TaskFileEntry } from '../fileEntries'

/** What lies deeper is shown there. */
const SHELF_MAX_FOLDER_DEPTH = 5

export interface ShelfFolder {
  id: string
  name: string
  /** The names of the folders from the root to it. */
  path: string[]
  files: TaskFileEntry[]
  folders: ShelfFolder[]
}

const folderAt = (path: string[]): ShelfFolder => ({
  id: `folder_${path.join('/')}`,
  name: path.at(-1) ?? '',
  path,
  files: [],
  folders: [],
})

export function buildShelfTree(entries: readonly TaskFileEntry[]): ShelfFolder {
  const root = folderAt([])
  for (const entry of entries) {
    const pieces = fieldOf(entry.raw, 'sandboxPath', 'sandbox_path', 'path').split('/').filter(Boolean)
    if (pieces[0] === 'workspace') pieces.shift()
    let folder = root
    for (const name of pieces.slice(0, -1).slice(0, SHELF_MAX_FOLDER_DEPTH)) {
      const known = folder.folders.find((one) => one.name === name)
      const next = known ?? folderAt([...folder.path, name])
      if (!known) folder.folders.push(next)
      folder = next
    }
    folder.files.push(entry)
  }
  return root
}

export const countFiles = ({ files, folders }: ShelfFolder): number =>
  folders.reduce((sum, folder) => sum + countFiles(folder), files.length)

/** Undefined when the folder is gone. */
export const findFolder = (root: ShelfFolder, path: readonly string[]): ShelfFolder | undefined =>
  path.reduce<ShelfFolder | undefined>((folder, name) => folder?.folders.find((one) => one.name === name), root)
