/*
 * Makes the files of a task and keeps them before its run begins. File steps come back as copies
 * with a record, the others unchanged and in the same order, on which placing and call ids depend.
 * filesOf passes over file steps without a record, so a file has to go through here to be listed.
 * If one file fails, the whole promise is rejected.
 */
import { randomUUID } from 'node:crypto'
import type { TaskArtifactRecord } from '../../shared/service/taskAssistant'
import type { AnswerStep, FileStep } from '../answers/steps'
import { findObject, keepObject } from '../files/objects'
import { readSample } from '../files/samples'
import { signedAddress } from '../files/storage'
import { extensionOf } from '../files/types'
import { writeDocument } from '../files/writeDocument'

/**
 * Names the field that holds the count: a pptx with pageCount 5 gets `slideCount: 5`. Other
 * extensions fall back to pageCount.
 */
const PAGE_NAMES: Record<string, string> = {
  docx: 'pageCount',
  pdf: 'pageCount',
  pptx: 'slideCount',
  xlsx: 'sheetCount',
}

/** Writes the files that a task will give, so that each can be had as soon as it is told of. */
export const prepareFiles = (steps: AnswerStep[], origin: string): Promise<AnswerStep[]> =>
  Promise.all(steps.map(async (step) => (step.kind === 'file' ? { ...step, record: await store(step, origin) } : step)))

async function store(file: FileStep, origin: string): Promise<TaskArtifactRecord> {
  const extension = extensionOf(file.path)
  const bytes = await makeFile(file.content, extension)
  const storageKey = `task-${randomUUID()}.${extension}`
  await keepObject(storageKey, [bytes])
  // Has to follow keepObject, since the type is read from the kept object.
  const contentType = findObject(storageKey)?.type
  // The id is the key without its ending: for docx the last five characters go, the dot included.
  return {
    fileId: storageKey.slice(0, -extension.length - 1),
    storageKey,
    sandboxPath: file.path,
    filename: file.path.split('/').at(-1),
    bytes: bytes.length,
    contentType,
    isPrimary: file.isPrimary,
    ...(contentType?.startsWith('image/') && { thumbnailUrl: signedAddress(origin, storageKey) }),
    ...(file.pageCount !== undefined && { [PAGE_NAMES[extension] ?? 'pageCount']: file.pageCount }),
  }
}

function makeFile(content: string, extension: string): Promise<Uint8Array> | Uint8Array {
  // Content that starts with @ names a sample to be read; anything else is the text of the file
  // itself.
  if (content.startsWith('@')) return readSample(content.slice(1))
  return extension === 'docx' ? writeDocument(content) : Buffer.from(`${content}\n`)
}
