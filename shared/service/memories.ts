import { endpoint, type Id } from './endpoint'

/** What the assistant keeps in mind about a user. */
export interface MemoryRecord {
  memId: string
  data: string
  /** "llm": taken from a conversation. */
  from: 'llm' | 'user' | 'system'
  /** Seconds since the epoch. */
  updateTime: number
  /** The question that it was taken from. */
  reqId?: string
}

export interface MemorySource {
  content: string
  createTime: string
  chatId: Id
}

export interface SceneMemoryEntry {
  /** Entries that the user adds begin with "task_memory_from_user_". */
  key: string
  value: string
  /** "extend": added by the user; "common": changed by the user. */
  type: string
}

interface IntentMemory {
  intent: string
  intentDisplayName: string
  /** Only the first one counts. */
  memories?: { memId: string; data: SceneMemoryEntry[] }[]
}

export interface PersonaMemory {
  memId: string
  /** "key:value". */
  data: string
  updateTime: number
}

/** The memories of one kind of task. The assistant's persona has a flat list, all others have scenes. */
export interface TaskMemoryTree {
  taskType: string
  taskDisplayName: string
  scenes?: { sceneId: string; intents?: IntentMemory[] }[]
  memoryInfo?: { memoryList: PersonaMemory[] }
}

const saved = (name: string) => `zidezeze-laptop/longTermMemory/savedMemory/${name}`
const task = (name: string) => `zidezeze-laptop/longTermMemory/taskMemory/${name}`

export const memories = {
  /** `name`: a field of `MemorySwitchStatus`. */
  switch: endpoint<{ path: { name: string }; body: { enabled: boolean } }>('PUT', saved('user/switch/:name')),
  list: endpoint<{ answer: { memoryList?: MemoryRecord[]; totalDataLen: number } }>('POST', saved('list')),
  add: endpoint<{ body: { data: string; label: 'add' } }>('POST', saved('add')),
  edit: endpoint<{ body: { memId: string; data: string; label: 'updated' } }>('POST', saved('edit')),
  remove: endpoint<{ body: { memId: string } }>('POST', saved('delete')),
  removeMany: endpoint<{ body: { memIds: string[] } }>('POST', saved('batchDelete')),
  source: endpoint<{ body: { reqId: string }; answer: MemorySource }>('POST', saved('source')),
}

export const taskMemories = {
  list: endpoint<{ answer: { memoryTree?: TaskMemoryTree[] } }>('POST', task('list')),
  /** `data`: the whole list of the intent. */
  update: endpoint<{
    body: { memId: string; taskType: string; sceneId: string; intent: string; data: SceneMemoryEntry[] }
  }>('POST', task('update')),
  remove: endpoint<{ body: { memId: string } }>('POST', task('delete')),
  editPersona: endpoint<{ body: { memId: string; data: string } }>('POST', task('quenby/edit')),
  removePersona: endpoint<{ body: { memId: string } }>('POST', task('quenby/delete')),
}
