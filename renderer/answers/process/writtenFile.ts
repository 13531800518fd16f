import { parseToolPayload, type TaskArtifact, type TaskHelperMessage, asFields } from '../../conversation'
import { perObject } from './perObject'
import { hasToolFailed, isToolFinished } from './toolLabels'
import { toolInput } from './toolPreview/buildToolPreview'
import { normalizeToolName } from './toolPreview/toolClasses'
import { fieldOf } from '../files/fileEntries'

/** The file that a task's tool has just written. Where it can be had is known when the task ends. */
export const writtenFile = perObject((message: TaskHelperMessage): TaskArtifact | undefined => {
  const { tool, content, metadata } = message
  const isWriting = /^(?:write|create)_file$/.test(normalizeToolName(tool?.toolName ?? ''))
  if (!isWriting || metadata?.newLineTool || !isToolFinished(message) || hasToolFailed(message)) return undefined
  const sandboxPath = fieldOf(asFields(toolInput(message)) ?? {}, 'path', 'file_path', 'filePath', 'filename')
  const { bytes_written, bytes = bytes_written } = asFields(parseToolPayload(content)) ?? {}
  return sandboxPath ? { sandboxPath, bytes } : undefined
})
