import type { SceneMemoryEntry, TaskMemoryTree } from '../../../shared/service/memories'

const FROM_USER = 'task_memory_from_user'

export const writerOf = (key: string): string => (key.includes(FROM_USER) ? '用户' : '系统')

export interface Intent {
  /** Scene and intent: names the same one after each load. */
  id: string
  sceneId: string
  intent: string
  name: string
  /** Missing when the service has none to write to. */
  memId?: string
  entries: SceneMemoryEntry[]
}

export const intentsOf = ({ scenes = [] }: TaskMemoryTree): Intent[] =>
  scenes.flatMap(({ sceneId, intents = [] }) =>
    intents.map(({ intent, intentDisplayName, memories: [record] = [] }) => ({
      id: `${sceneId}/${intent}`,
      sceneId,
      intent,
      name: intentDisplayName,
      memId: record?.memId,
      entries: record?.data ?? [],
    })),
  )

/** The chosen one as it is now, else the first. While something is written for it, none takes its place. */
export const shownIntent = (
  intents: readonly Intent[],
  chosen: Intent | undefined,
  isWriting: boolean,
): Intent | undefined =>
  intents.find(({ id }) => id === chosen?.id) ?? (isWriting && chosen ? { ...chosen, entries: [] } : intents[0])

export type SceneChange =
  | { kind: 'add'; value: string }
  | { kind: 'edit'; entry: SceneMemoryEntry; value: string }
  | { kind: 'delete'; entries: readonly SceneMemoryEntry[] }

const isSame = (one: SceneMemoryEntry, other: SceneMemoryEntry): boolean =>
  one.key === other.key && one.value === other.value

/** The list with the change; undefined when the entry that it is about has changed or gone meanwhile. */
export function changeEntries(
  list: readonly SceneMemoryEntry[],
  change: SceneChange,
  now = Date.now(),
): SceneMemoryEntry[] | undefined {
  if (change.kind === 'add') return [{ key: `${FROM_USER}_${now}`, value: change.value, type: 'extend' }, ...list]
  if (change.kind === 'delete') return list.filter((entry) => !change.entries.some((gone) => isSame(entry, gone)))
  const position = list.findIndex((entry) => isSame(entry, change.entry))
  return position < 0 ? undefined : list.with(position, { key: change.entry.key, value: change.value, type: 'common' })
}

/** "key:value"; the value may hold colons, too. */
export function splitPersona(data: string): { key: string; value: string } {
  const [key = ''] = data.split(':', 1)
  return { key, value: data.slice(key.length + 1) }
}
