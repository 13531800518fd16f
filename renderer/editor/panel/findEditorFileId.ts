/*
 * Searches a conversation backwards for the file id of a document.
 */
import { isDocument } from '../chat/applyStreamEvent'
import type { EditorChatMessage } from '../chat/EditorChatMessage'

/** The newest document that a conversation made, or null. */
export function findEditorFileId(messages: readonly EditorChatMessage[] = []): string | null {
  for (const { role, content, metadata } of messages.toReversed()) {
    // System messages hold the id in their metadata, others in their last attachment that is a
    // document. A blank id doesn't end the search; an older message may still have one.
    const fileId = role === 'system' ? metadata.extractedFileId : content.attachments?.findLast(isDocument)?.fileId
    if (role !== 'user' && typeof fileId === 'string' && fileId.trim()) return fileId
  }
  return null
}
