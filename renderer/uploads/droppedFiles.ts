/*
 * Files are tested twice: by media type during the drag, where one usable item is enough, and by
 * the extension of a name once there is one. The two tests use separate lists, so passing the
 * first doesn't settle the second.
 */
import { extensionOf } from '../shell/utilities/fileKinds'
import { SPACE_FILE } from './uploadTables'

const documentTypes = new Set([
  'application/pdf',
  'application/msword',
  'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  'text/plain',
  'text/markdown',
  'application/vnd.ms-excel',
  'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  'application/vnd.ms-powerpoint',
  'application/vnd.openxmlformats-officedocument.presentationml.presentation',
])

/** While files are dragged, only their types are known. */
export const holdsUsableFile = (items: Iterable<Pick<DataTransferItem, 'kind' | 'type'>>): boolean =>
  [...items].some(
    ({ kind, type }) => kind === 'file' && (documentTypes.has(type) || /^(audio|video|image)\//.test(type)),
  )

/**
 * The groups of the table are flattened, since here it doesn't matter which one an extension
 * belongs to.
 */
const extensions = new Set<string>(Object.values(SPACE_FILE).flat())
export const isUsableFile = ({ name }: Pick<File, 'name'>): boolean => extensions.has(extensionOf(name))
