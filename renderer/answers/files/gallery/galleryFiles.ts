/** What can be done with the files of a gallery. */
import { openPreview, saveArtifactFile } from '../../../preview'
import { isCancelled } from '../../../shell/api'
import { popups } from '../../../shell/popups'
import { type ArtifactLinks, directArtifactLinks, findArtifactLinks, resolveArtifactLinks } from '../artifactLinks'
import { fieldOf, type TaskFileEntry } from '../fileEntries'
import { entryThumbnail, isImageEntry } from '../galleryPlan'
import { openTaskFile } from '../openTaskFile'

/**
 * With a storage key the links have to be asked for; without one, those in `raw` are all there is.
 */
const hasKey = ({ raw }: TaskFileEntry): boolean => fieldOf(raw, 'storageKey', 'storage_key') !== ''
/**
 * The preview address goes first, because the result is mostly used for showing.
 */
const anyLink = ({ previewUrl, downloadUrl }: ArtifactLinks): string => previewUrl || downloadUrl

/** There is something behind its name. */
export const isAvailable = (file: TaskFileEntry): boolean =>
  Boolean(file.downloadUrl || anyLink(directArtifactLinks(file.raw))) || hasKey(file)

/** Of a picture; empty when its address must be asked for. */
export const fullImageUrl = (file: TaskFileEntry): string =>
  anyLink(directArtifactLinks(file.raw)) || entryThumbnail(file)

/**
 * A cancelled request stays silent. An error's own message goes before the fallback, which serves
 * for empty messages and thrown values that aren't errors.
 */
const tell = (error: unknown, fallback: string): void => {
  if (!isCancelled(error)) void popups.message.error((error instanceof Error && error.message) || fallback)
}

/** A picture opens among all pictures of its gallery. */
export const openFile = (file: TaskFileEntry, files: readonly TaskFileEntry[]): Promise<void> =>
  isImageEntry(file)
    ? openPicture(file, files.filter(isImageEntry)).catch((error: unknown) => tell(error, '文件预览失败'))
    : openTaskFile(file)

async function openPicture(file: TaskFileEntry, pictures: readonly TaskFileEntry[]): Promise<void> {
  const { name, ext, raw } = file
  // A failure here ends the opening and is told by `openFile`, unlike one in `findLink` for a
  // neighbour, which just leaves that picture without an address.
  const links = hasKey(file) ? await resolveArtifactLinks(raw, name) : directArtifactLinks(raw)
  // The addresses are sought side by side, but the results keep the order of `pictures`. The
  // chosen picture reuses the links just resolved, and a request is made only where no address is
  // at hand.
  const items = await Promise.all(
    pictures.map(async (picture) => ({
      fileName: picture.name,
      url: (picture === file && anyLink(links)) || fullImageUrl(picture) || (await findLink(picture)),
    })),
  )
  // Taken before the filter, which shifts positions: if the second of four pictures has no
  // address, the third moves from index 2 to 1. Looking up the item itself gives the right index,
  // and 0 stands in when it was dropped.
  const opened = items[pictures.indexOf(file)]
  const imageItems = items.filter(({ url }) => url)
  await openPreview({
    name,
    ext,
    previewUrl: links.previewUrl || entryThumbnail(file),
    downloadUrl: links.downloadUrl || file.downloadUrl,
    imageItems,
    activeImageIndex: opened ? Math.max(imageItems.indexOf(opened), 0) : 0,
  })
}

/** Of what nobody has opened: that it can't be had is no news for the user. Then it is empty. */
export async function findLink({ name, raw }: TaskFileEntry): Promise<string> {
  // The catch turns a failure into a string, which the next line tells apart from links.
  const found = await findArtifactLinks(raw, name).catch(() => '')
  return typeof found === 'string' ? '' : anyLink(found)
}

/**
 * Failures are told in here, so a caller may drop the promise.
 */
export async function downloadFile(file: TaskFileEntry): Promise<void> {
  const { name, raw } = file
  try {
    const { downloadUrl, previewUrl } = hasKey(file) ? await resolveArtifactLinks(raw, name) : directArtifactLinks(raw)
    // A freshly resolved download link goes first, then the one on the entry; the preview address
    // is the last resort.
    const address = downloadUrl || file.downloadUrl || previewUrl
    if (address) await saveArtifactFile(address, name)
    else void popups.message.error(`${name} 暂时无法下载`)
  } catch (error) {
    tell(error, '文件下载失败')
  }
}
