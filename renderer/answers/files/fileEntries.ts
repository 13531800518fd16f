/** The files of a task's conversation as lists and galleries show them. Their records name one thing in several ways. */
import {
  artifactIdentityKeys,
  dedupeArtifacts,
  IDENTITY_NAMES,
  type TaskArtifact,
  type TaskHelperMessage,
  asFields,
  type Fields,
  firstText,
} from '../../conversation'
import { ICON_MAP } from '../../shell/ui/things/fileIcon'
import { sizeInWords } from '../../shell/utilities/fileSize'
import { extensionOf, isNarrowViewport, isPreviewableExt } from '../../shell/utilities/fileKinds'

export interface TaskFileEntry {
  id: string
  name: string
  /** In lower case; "default" when nothing tells it. */
  ext: string
  /** In words; empty when unknown. */
  size: string
  source: '产物文件'
  raw: TaskArtifact
  kind: 'artifact'
  downloadUrl: string
}

/** The first field of these names that holds something, as text. */
export const fieldOf = (record: Fields, ...names: string[]): string => firstText(...names.map((name) => record[name]))

/**
 * Skips empty parts, so "out/a/" gives "a".
 */
const lastPart = (path: string): string => path.split('/').findLast(Boolean) ?? ''

export function extensionFromUrl(value: string): string {
  let name = lastPart(value.split(/[?#]/)[0] ?? '')
  try {
    name = decodeURIComponent(name)
  } catch {
    // a lone "%" is part of the name
  }
  return extensionOf(name)
}

/**
 * The part may stand anywhere in the type, and the first rule that fits wins. Narrow parts
 * therefore have to stand before broad ones: with "text" ahead of "markdown", "text/markdown"
 * would be read as "txt".
 */
type TypeRule = readonly [part: string, extension: string]
const OFFICE_TYPES: readonly TypeRule[] = [
  ['pdf', 'pdf'],
  ['word', 'doc'],
  ['sheet', 'xlsx'],
  ['excel', 'xlsx'],
  ['presentation', 'pptx'],
  ['powerpoint', 'pptx'],
]
const ATTACHMENT_TYPES: readonly TypeRule[] = [
  ...OFFICE_TYPES,
  ['html', 'html'],
  ['markdown', 'md'],
  ['image/png', 'png'],
  ['image/jpeg', 'jpg'],
  ['image/', 'image'],
  ['json', 'json'],
  ['text', 'txt'],
]
/**
 * Tells csv and bmp apart, which the attachment rules read as "txt" and "image".
 */
const ARTIFACT_TYPES: readonly TypeRule[] = [
  ...OFFICE_TYPES,
  ['image/png', 'png'],
  ['image/jpeg', 'jpg'],
  ['image/bmp', 'bmp'],
  ['image/', 'image'],
  ['text/csv', 'csv'],
  ['html', 'html'],
  ['json', 'json'],
  ['text/markdown', 'md'],
  ['text', 'txt'],
]
/**
 * Empty when no rule fits, which lets the callers' chains of || go on to their next source.
 */
const byType = (rules: readonly TypeRule[], type: string): string =>
  rules.find(([part]) => type.toLowerCase().includes(part))?.[1] ?? ''

/** Of an attachment: its type counts before its address. */
export const artifactExtension = (name = '', contentType = '', address = ''): string =>
  extensionFromUrl(name) || byType(ATTACHMENT_TYPES, contentType) || extensionFromUrl(address) || 'default'

const TYPE_NAMES = ['contentType', 'content_type', 'mimeType', 'mime_type', 'fileType', 'file_type', 'type']

/** Of a produced file: its address counts before its type. */
export function artifactFileExt(record: Fields, name: string): string {
  const address = fieldOf(record, 'previewUrl', 'preview_url', 'downloadUrl', 'download_url')
  const type = fieldOf(record, ...TYPE_NAMES)
  return extensionOf(name) || extensionFromUrl(address) || byType(ARTIFACT_TYPES, type) || 'default'
}

/**
 * A record with nothing but the path "out/b.png" is called "b.png"; the id serves only when there
 * is neither name nor path.
 */
export function artifactName(record: Fields): string {
  const path = fieldOf(record, 'sandboxPath', 'sandbox_path', 'storageKey', 'storage_key')
  const name = fieldOf(record, 'filename', 'fileName', 'file_name', 'name')
  return name || lastPart(path) || fieldOf(record, 'fileId', 'file_id') || 'artifact'
}

/**
 * Other kinds of value are refused before Number sees them, as Number(true) would be 1. Zero,
 * negative and unreadable sizes count as unknown.
 */
export function formatArtifactBytes(value: unknown): string {
  const bytes = typeof value === 'number' || typeof value === 'string' ? Number(value) : Number.NaN
  return Number.isFinite(bytes) && bytes > 0 ? sizeInWords(bytes) : ''
}

/**
 * A fileSize is taken as it stands; bytes and size are numbers to be put in words.
 */
export const formatArtifactSize = (record: Fields): string =>
  fieldOf(record, 'fileSize') || formatArtifactBytes(record.bytes ?? record.size)

const jsonIcon = ICON_MAP.txt.replace('TXT', 'JSON')
/**
 * Asks for own keys only, so an extension such as "constructor" gets the default icon and not an
 * inherited member.
 */
export function artifactIcon(extension: string): string {
  if (extension === 'json') return jsonIcon
  return Object.hasOwn(ICON_MAP, extension) ? ICON_MAP[extension as keyof typeof ICON_MAP] : ICON_MAP.default
}

export const extBadge = (extension: string): string => (extension === 'default' ? 'FILE' : extension.toUpperCase())

/**
 * On a narrow viewport even a previewable file is offered as a download.
 */
export function artifactActionLabel(extension: string, hasLink: boolean): string {
  if (!hasLink) return '暂不可用'
  return !isNarrowViewport() && isPreviewableExt(extension) ? '预览' : '下载'
}

/** All files of a conversation, each once, with all that its reports tell. */
export function collectConversationFiles(
  messages: readonly TaskHelperMessage[],
  conversationArtifacts: readonly TaskArtifact[] = [],
): TaskFileEntry[] {
  // Reports are gathered flat, the conversation's own first and then message by message. This
  // order decides which report gives a file its id.
  const reported: TaskArtifact[] = []
  /** Of the first report that names a file by this value. */
  const ids = new Map<string, string>()
  const add = (artifacts: readonly unknown[] | undefined, prefix: string): void => {
    for (const [position, artifact] of (artifacts ?? []).entries()) {
      const raw = asFields(artifact)
      if (!raw) continue
      reported.push(raw)
      const id = `${prefix}_${keyOf(raw)}_${position}`
      // Each key leads to the id of the first report that has it. A merged record may answer to
      // another key than its first report did, and its id is still found. Key "k" at place 0 of
      // message m1 gives "artifact_m1_k_0", and a later report in m2 leaves that unchanged.
      for (const key of [...artifactIdentityKeys(raw), keyOf(raw)]) if (!ids.has(key)) ids.set(key, id)
    }
  }
  add(conversationArtifacts, 'conversation_artifact')
  for (const { id, artifacts, metadata } of messages) {
    add(artifacts, `artifact_${id}`)
    add(metadata?.taskHelperConversationArtifacts, `conversation_artifact_${id}`)
  }
  const seen = new Set<string>()
  // Drops what still shares a key after the merge. Set.add returns the set, which is truthy, so
  // the first file of a key passes.
  const files = dedupeArtifacts(reported).filter((raw) => !seen.has(keyOf(raw)) && seen.add(keyOf(raw)))
  return files.map((raw) => {
    const name = artifactName(raw)
    return {
      id: ids.get(keyOf(raw)) ?? keyOf(raw),
      name,
      ext: artifactFileExt(raw, name),
      size: formatArtifactBytes(raw.bytes),
      source: '产物文件',
      raw,
      kind: 'artifact',
      downloadUrl: fieldOf(raw, 'downloadUrl', 'download_url'),
    }
  })
}

/**
 * Without any identity field the name has to do, so two such records of the same name count as one
 * file.
 */
const keyOf = (raw: TaskArtifact): string => fieldOf(raw, ...IDENTITY_NAMES, 'download_url') || artifactName(raw)
