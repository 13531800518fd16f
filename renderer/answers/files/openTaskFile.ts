/*
 * Opens files of a conversation in the preview, whether they were produced by the task or read by
 * a tool. Both ways first settle on an entry, looking it up among the conversation's files if it
 * has neither key nor link, and then hand `open` a function that finds the links. `open` waits for
 * them, gives up if the user has gone elsewhere, and tells failures. The store is read at the
 * moment of the call, so nothing here renders anew when it changes.
 */
import { useTaskHelperStore, type TaskArtifact, type TaskHelperMessage } from '../../conversation'
import { stayHere } from '../../conversationList'
import { openPreview, type FileReadInfo } from '../../preview'
import { isCancelled } from '../../shell/api'
import { popups } from '../../shell/popups'
import { type ArtifactLinks, directArtifactLinks, resolveArtifactLinks } from './artifactLinks'
import { collectConversationFiles, fieldOf, type TaskFileEntry } from './fileEntries'

interface OpenedFile {
  name: string
  ext: string
  bytes: unknown
}

async function open({ name, ext, bytes }: OpenedFile, findLinks: () => Promise<ArtifactLinks>): Promise<void> {
  // Has to be taken before the first wait, as it stands for the place where the opening began.
  const isStillHere = stayHere()
  try {
    const links = await findLinks()
    if (!isStillHere()) return
    // A size of '2048' is passed on as 2048; a missing one becomes NaN, fails the comparison and
    // adds no field.
    await openPreview({ name, ext, ...links, ...(Number(bytes) > 0 && { bytes: Number(bytes) }) })
  } catch (error) {
    // After a cancellation or a change of place the error no longer concerns what is on screen.
    if (isCancelled(error) || !isStillHere()) return
    void popups.message.error((error instanceof Error && error.message) || '文件预览失败')
  }
}

/** Opens a produced file beside the conversation. */
export async function openTaskFile(file: TaskFileEntry): Promise<void> {
  // If the search finds nothing, the file itself stays and ends at the notice below.
  const { name, ext, raw } = isStored(file) ? file : (findStored(file) ?? file)
  if (isStored({ raw })) return open({ name, ext, bytes: raw.bytes ?? raw.size }, () => resolveArtifactLinks(raw, name))
  void popups.message.info('任务完成后就能打开')
}

/**
 * Either a storage key or one direct link is enough to open a file.
 */
const isStored = ({ raw }: Pick<TaskFileEntry, 'raw'>): boolean =>
  fieldOf(raw, 'storageKey', 'storage_key') !== '' || Object.values(directArtifactLinks(raw)).some(Boolean)

/** What the finished task says of a file that one of its tools wrote. */
function findStored({ name, ext, raw }: TaskFileEntry): TaskFileEntry | undefined {
  const { getMessages, getArtifacts } = useTaskHelperStore.getState()
  return findConversationFileForRead({ name, ext, path: fieldOf(raw, 'sandboxPath') }, getMessages(), getArtifacts())
}

/**
 * Takes either slash and ignores a trailing one: `out\Report.PDF` and `/out/Report.PDF/` both give
 * `report.pdf`.
 */
const lastPart = (path: string): string => path.split(/[/\\]/).findLast(Boolean)?.toLowerCase() ?? ''
/**
 * Cuts the last extension but spares a leading dot: `report.final.md` becomes `report.final`,
 * while `.env` stays.
 */
const withoutExtension = (name: string): string => name.replace(/(?!^)\.[^.]*$/, '')

/** The file of the conversation that a tool read. */
export function findConversationFileForRead(
  { path, name, ext }: Pick<FileReadInfo, 'path' | 'name' | 'ext'>,
  messages: readonly TaskHelperMessage[],
  artifacts: readonly TaskArtifact[],
): TaskFileEntry | undefined {
  const base = lastPart(name) || lastPart(path)
  // A missing extension, `txt` as the one that was read, or `default` on the other side says too
  // little to rule a file out.
  const mayBe = (other: string): boolean => !ext || ext === 'txt' || !other || other === 'default' || ext === other
  // The first entry that fits is taken, so the order of the collected files decides between equal
  // names.
  return collectConversationFiles(messages, artifacts).find((entry) => {
    const place = fieldOf(entry.raw, 'sandboxPath', 'sandbox_path', 'path', 'storageKey', 'storage_key')
    if (path && place.toLowerCase() === path.toLowerCase()) return true
    const other = lastPart(entry.name)
    // A read `report.txt` thus finds `report.docx`, but a read `report.pdf` doesn't. The check of
    // `base` keeps files without a name from matching each other.
    return base !== '' && (other === base || (mayBe(entry.ext) && withoutExtension(other) === withoutExtension(base)))
  })
}

/** Opens the file that a tool read, as it looks. */
export function openReadFile(read: FileReadInfo): Promise<void> {
  const { storageKey, downloadUrl, previewUrl } = read
  const { getMessages, getArtifacts } = useTaskHelperStore.getState()
  // A read that brings its own key or link needs no search.
  const isKnown = Boolean(storageKey || downloadUrl || previewUrl)
  const found = isKnown ? undefined : findConversationFileForRead(read, getMessages(), getArtifacts())
  // Without a find, the read takes the shape of an entry, with its key put into `raw`, where the
  // check below looks for it.
  const { name, ext, raw } = found ?? { ...read, raw: { ...read.raw, storageKey } }
  return open({ name, ext, bytes: found?.raw.bytes ?? found?.raw.size ?? read.bytes }, async () => {
    const known = found ? directArtifactLinks(raw) : { previewUrl, downloadUrl }
    // Without a key there is nothing to resolve, so the links at hand must do.
    if (!fieldOf(raw, 'storageKey', 'storage_key')) return known
    const links = await resolveArtifactLinks(raw, name)
    // Each link is replaced on its own: a resolved answer with just a preview keeps the known
    // download address.
    return { previewUrl: links.previewUrl || known.previewUrl, downloadUrl: links.downloadUrl || known.downloadUrl }
  })
}
