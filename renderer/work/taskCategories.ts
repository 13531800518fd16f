import { taskAssistant, type TaskCase } from '../../shared/service/taskAssistant'
import { call } from '../shell/api/call'
import { getDesktopBusinessClientType } from '../shell/statistics'

export interface TaskCategory {
  id: number | string
  categoryName: string
  cases: TaskCase[]
}

/** Kinds of tasks, each with examples to begin with. */
export async function fetchTaskCategories(): Promise<TaskCategory[]> {
  const clientType = await getDesktopBusinessClientType()
  const list: unknown = await call(taskAssistant.categories, { headers: { clientType } })
  if (!Array.isArray(list)) return []
  return (list as TaskCategory[]).map((category) => ({
    ...category,
    cases: Array.isArray(category.cases) ? category.cases : [],
  }))
}

/** The question of a case stands in it or in the address that it leads to. */
export const questionOf = ({ question, deeplink }: TaskCase): string =>
  question || URL.parse(deeplink ?? '')?.searchParams.get('query') || ''
