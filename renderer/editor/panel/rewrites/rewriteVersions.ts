import type { ChatStreamEvent } from '../../../../shared/service/editor'
import type { RewriteGroup, RewriteModelTask } from '../../chat/EditorChatMessage'
import { isEndEvent, textOfEvent } from '../../chat/streamEvents'
import { CONNECTION_LOST } from '../../service/EditorApiError'

const MODELS = [1, 2, 3]

export const beginVersion = (id: number): RewriteModelTask => ({
  id,
  label: `Plan ${'ABC'[id - 1]}`,
  content: '',
  status: 'waiting',
})

export const beginGroup = (originalText: string, rewriteType: string): RewriteGroup => ({
  originalText,
  rewriteType,
  phase: 'instruction',
  instruction: '',
  models: MODELS.map(beginVersion),
})

/** Folds one event of its answer into a version. */
export function growVersion(task: RewriteModelTask, event: ChatStreamEvent): RewriteModelTask {
  const messageId = task.messageId ?? (event.messageId === undefined ? undefined : String(event.messageId))
  if (event.event === 'error') return { ...task, messageId, status: 'error', error: event.errorMsg }
  const text = textOfEvent(event)
  const known = { ...task, messageId, isWhole: task.isWhole || isEndEvent(event) }
  if (!text) return known
  return { ...known, modelName: task.modelName ?? event.modelName, content: task.content + text }
}

/** Its answer is over. Whatever went wrong is no version. */
export function endVersion(task: RewriteModelTask, failure?: string): RewriteModelTask {
  if (task.status === 'error') return task
  const error = failure ?? (task.isWhole ? undefined : CONNECTION_LOST)
  return !error && task.content.trim() ? { ...task, status: 'completed' } : { ...task, status: 'error', error }
}

/** The user has stopped it. What has come can be read, but only a whole version can be chosen. */
export const stopVersion = (task: RewriteModelTask): RewriteModelTask =>
  task.isWhole || task.status === 'error' ? endVersion(task) : { ...task, status: 'stopped' }

/** Chinese characters, and words in Latin letters. */
export const calculateWordCount = (text: string): number => text.match(/[\u4e00-\u9fa5]|[a-z]+/gi)?.length ?? 0
