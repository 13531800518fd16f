/*
 * Keeps the memories of each account and answers the requests that list, change and remove them.
 * `memoriesOf` is the way in: the first call for an account makes a set of examples, and later
 * calls return that same object. The helpers find the live records inside it, so a change to a
 * record is a change to what is kept. General memories are a flat list, while those for tasks are
 * a tree in which the persona is a task with a list of its own.
 */
import type { MemorySwitchStatus } from '../../shared/service/account'
import {
  memories,
  type MemoryRecord,
  type SceneMemoryEntry,
  taskMemories,
  type TaskMemoryTree,
} from '../../shared/service/memories'
import type { Account } from '../account/accounts'
import { asLocalTime } from '../conversations/localTime'
import { listOf } from '../conversations/routes'
import { turnsOf } from '../conversations/store'
import type { Call } from '../http/Call'
import { Refusal } from '../http/refusal'
import { answers } from '../http/routes'
import { keptMap, nextNumber } from '../keeping/kept'

interface Kept {
  general: MemoryRecord[]
  tasks: TaskMemoryTree[]
}

const kept = keptMap<Account, Kept>('memories')
/**
 * In seconds, like `updateTime`; where milliseconds are wanted it is multiplied by 1,000.
 */
const DAY = 24 * 60 * 60
/**
 * Stands in a memory where the `reqId` of a question would be. No turn is expected to have it, and
 * the request for a source treats it apart.
 */
const GONE = 'of-a-deleted-conversation'

const now = () => Math.floor(Date.now() / 1_000)

/**
 * `daysAgo` sets the time back: 2 means 172,800 seconds before now. Without a `reqId` the field is
 * left out altogether, not set to undefined.
 */
const make = (data: string, from: MemoryRecord['from'], daysAgo = 0, reqId?: string): MemoryRecord => ({
  memId: `memory-${nextNumber('memory')}`,
  data,
  from,
  updateTime: now() - daysAgo * DAY,
  ...(reqId && { reqId }),
})

const entry = (key: string, value: string): SceneMemoryEntry => ({ key, value, type: 'common' })
/**
 * All entries of an intent share one `memId`, so they are changed and emptied together.
 */
const intent = (code: string, intentDisplayName: string, ...data: SceneMemoryEntry[]) => ({
  intent: code,
  intentDisplayName,
  memories: [{ memId: `memory-${nextNumber('memory')}`, data }],
})

function memoriesOf(call: Call): Kept {
  const account = call.requireAccount()
  const known = kept.get(account)
  if (known) return known
  // Links the first two examples to the opening questions of the first two conversations in the
  // list. With fewer conversations the value is undefined and that memory has no source.
  const [cat, trip] = listOf(call).map((conversation) => turnsOf(conversation)[0]?.reqId)
  const made: Kept = {
    general: [
      make('用户周末要接一只三个月大的小猫回家', 'llm', 1, cat),
      make('用户喜欢慢一点的旅行，不想摸黑赶路', 'llm', 2, trip),
      make('用户对花生过敏', 'llm', 9, GONE),
      make('回答请先写结论，再写原因', 'user', 3),
      make('金额用人民币，日期写成“月日”', 'user', 20),
      make('用户使用中文界面', 'system', 40),
    ],
    tasks: [
      {
        taskType: 'writing',
        taskDisplayName: '写作',
        scenes: [
          {
            sceneId: 'work',
            intents: [
              intent('weekly-report', '周报', entry('length', '不超过三百字'), entry('tone', '简洁，不用感叹号')),
              intent('mail', '邮件', entry('greeting', '称呼对方的姓名，不用“亲爱的”')),
            ],
          },
          {
            sceneId: 'life',
            intents: [
              intent('letter', '书信', entry('tone', '像说话一样')),
              intent('notice', '通知', entry('order', '先写时间和地点')),
            ],
          },
        ],
      },
      {
        taskType: 'quenby',
        taskDisplayName: '助理人设',
        memoryInfo: {
          memoryList: ['name:叫我小周', 'tone:温和，偶尔开个玩笑', 'time:提醒写成 24 小时制，例如 18:05'].map(
            (data) => {
              // Used for its id and time only; the records of a persona have no `from`.
              const { memId, updateTime } = make(data, 'system', 5)
              return { memId, data, updateTime }
            },
          ),
        },
      },
    ],
  }
  kept.set(account, made)
  return made
}

/** Replaces an account's general memories by so many. */
export function setMemories(account: Account, count: number) {
  // The index is also the age in days: the first is from today, the third from two days ago.
  const general = Array.from({ length: count }, (_, index) =>
    make(`第 ${index + 1} 条：用户喜欢先看结论，再看例子和数字`, 'user', index),
  )
  // An account that had no memories yet gets an empty tree, and from then on `memoriesOf` finds an
  // entry and makes no examples.
  kept.set(account, { general, tasks: kept.get(account)?.tasks ?? [] })
}

/**
 * Changes the record in place, which is why callers may pass a list put together just for the
 * search. An unknown id is refused.
 */
function change<T extends { memId: string }>(list: T[], memId: string, fields: Partial<T>) {
  const found = list.find((memory) => memory.memId === memId)
  if (!found) throw new Refusal('没有找到这条记忆')
  Object.assign(found, fields)
}

/**
 * The first task that has a `memoryInfo`. Without one, the empty list makes an edit end in the
 * refusal of `change`.
 */
const personaOf = (call: Call) =>
  memoriesOf(call).tasks.flatMap(({ memoryInfo }) => memoryInfo ?? [])[0] ?? { memoryList: [] }
/**
 * Tasks without scenes, such as the persona, add nothing. Removing a task memory only empties its
 * data, so the intent stays in the tree.
 */
const intentsOf = (call: Call) =>
  memoriesOf(call).tasks.flatMap(({ scenes = [] }) => scenes.flatMap(({ intents = [] }) => intents))

export const memoryRoutes = [
  answers(memories.switch, (call) => {
    const name = call.text('name') as keyof MemorySwitchStatus
    const { memory } = call.requireAccount()
    // The name comes from the request and the cast above checks nothing. Only the object's own
    // fields pass, so an inherited name such as `toString` is refused.
    if (!Object.hasOwn(memory, name)) throw new Refusal('没有这个开关')
    // Any text but "true" switches it off.
    memory[name] = call.text('enabled') === 'true'
  }),
  answers(memories.list, (call) => {
    const { general } = memoriesOf(call)
    // The total counts the characters of the texts, not their bytes.
    return { memoryList: general, totalDataLen: general.reduce((sum, { data }) => sum + data.length, 0) }
  }),
  answers(memories.add, (call) => void memoriesOf(call).general.unshift(make(call.text('data'), 'user'))),
  answers(memories.edit, (call) =>
    change(memoriesOf(call).general, call.text('memId'), { data: call.text('data'), from: 'user', updateTime: now() }),
  ),
  answers(memories.remove, (call) => remove(call, [call.text('memId')])),
  answers(memories.removeMany, (call) => remove(call, call.all('memIds').map(String))),
  answers(memories.source, (call) => {
    const reqId = call.text('reqId')
    // Looks through every turn of the caller's own conversations, so a question from another
    // account isn't found.
    const found = listOf(call)
      .flatMap((conversation) => turnsOf(conversation).map((turn) => ({ turn, chatId: conversation.id })))
      .find(({ turn }) => turn.reqId === reqId)
    if (found)
      return { content: found.turn.question, createTime: asLocalTime(found.turn.askedAt), chatId: found.chatId }
    if (reqId !== GONE) throw new Refusal('没有找到来源')
    // the passage outlives its conversation
    return { content: '我对花生过敏，食谱里请避开。', createTime: asLocalTime(Date.now() - 9 * DAY * 1_000), chatId: 1 }
  }),
  answers(taskMemories.list, (call) => ({ memoryTree: memoriesOf(call).tasks })),
  answers(taskMemories.update, (call) =>
    change(
      intentsOf(call).flatMap((each) => each.memories ?? []),
      call.text('memId'),
      { data: call.all('data') as SceneMemoryEntry[] },
    ),
  ),
  answers(taskMemories.remove, (call) =>
    change(
      intentsOf(call).flatMap((each) => each.memories ?? []),
      call.text('memId'),
      { data: [] },
    ),
  ),
  answers(taskMemories.editPersona, (call) =>
    change(personaOf(call).memoryList, call.text('memId'), { data: call.text('data'), updateTime: now() }),
  ),
  answers(taskMemories.removePersona, (call) => {
    const persona = personaOf(call)
    // Sets a new list on the kept persona; an unknown id leaves it with the same records.
    persona.memoryList = persona.memoryList.filter(({ memId }) => memId !== call.text('memId'))
  }),
]

/**
 * Ids that aren't there are passed over, so removing twice is no error, unlike an edit.
 */
function remove(call: Call, ids: string[]) {
  const known = memoriesOf(call)
  known.general = known.general.filter(({ memId }) => !ids.includes(memId))
}
