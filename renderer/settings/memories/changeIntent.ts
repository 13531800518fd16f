import { ClientError } from '../../shell/api'
import { deleteAllIntentMemory, getTaskMemoryList, updateMemory } from './memoriesApi'
import { changeEntries, type Intent, intentsOf, type SceneChange } from './sceneRules'

/**
 * Changes the memories of an intent and answers what to tell. The service takes only whole lists, so each is made from
 * the newest one: what was changed elsewhere meanwhile stays.
 */
export async function changeIntent(taskType: string, { id }: Intent, change: SceneChange): Promise<string> {
  const trees = (await getTaskMemoryList(new AbortController().signal))?.memoryTree ?? []
  const intent = trees
    .filter((tree) => tree.taskType === taskType)
    .flatMap(intentsOf)
    .find((one) => one.id === id)
  const data = intent && changeEntries(intent.entries, change)
  if (!intent?.memId || !data) throw new ClientError(undefined, '这条记忆已在别处更改，请重新编辑')
  if (data.length === 0) {
    await deleteAllIntentMemory(intent.memId)
    return '删除成功'
  }
  await updateMemory(intent.memId, { taskType, sceneId: intent.sceneId, intent: intent.intent, data })
  if (change.kind === 'add') return '新增成功'
  if (change.kind === 'edit') return '修改成功'
  return change.entries.length > 1 ? '批量删除成功' : '删除成功'
}
