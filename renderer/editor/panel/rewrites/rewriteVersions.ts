import type { ChatStreamEvent } from '../../../../shared/service/editor'
import type { RewriteGroup, RewriteModelTask } from '../../chat/EditorChatMessage'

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
  if (event.event !== 'message' || !event.content) return { ...task, messageId }
  const modelName = task.modelName ?? event.modelName
  return { ...task, messageId, modelName, status: 'generating', content: task.content + event.content }
}

/** Its answer is over. Whatever went wrong is no version. */
export function endVersion(task: RewriteModelTask, failure?: string): RewriteModelTask {
  const error = failure ?? task.error
  if (error === undefined && task.status !== 'error' && task.content.trim()) return { ...task, status: 'completed' }
  return { ...task, status: 'error', error }
}

/** Chinese characters, and words in Latin letters. */
export const calculateWordCount = (text: string): number => text.match(/[\u4e00-\u9fa5]|[a-z]+/gi)?.length ?? 0
