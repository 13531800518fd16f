/*
 * Binds each memory request to its endpoint description and sends it through `call`, with body
 * types derived from those descriptions. The functions keep no state and catch nothing, so
 * failures are left to the callers. Requests that change something pass `mustAnswer`, those that
 * only read don't.
 */
import type { MemorySwitchStatus } from '../../../shared/service/account'
import type { BodyOf } from '../../../shared/service/endpoint'
import { memories, taskMemories } from '../../../shared/service/memories'
import { asItCame } from '../../../shared/nulls'
import { call } from '../../shell/api/call'

/**
 * The switch's name goes into the path and its wanted state into the body. The type admits only
 * names that `MemorySwitchStatus` has.
 */
export const changeSwitchtEnable = (name: keyof MemorySwitchStatus, enabled: boolean) =>
  call(memories.switch, { path: { name }, body: { enabled }, mustAnswer: true })

export const getGeneralMemoryList = () => call(memories.list)

export const newSavedMemory = (body: BodyOf<typeof memories.add>) => call(memories.add, { body, mustAnswer: true })

/**
 * `memId` is a parameter of its own and left out of the record's type, as a `memId` in the record
 * would win in the spread.
 */
export const editSavedMemory = (memId: string, record: Omit<BodyOf<typeof memories.edit>, 'memId'>) =>
  call(memories.edit, { body: { memId, ...record }, mustAnswer: true })

export const deleteSavedMemory = (memId: string) => call(memories.remove, { body: { memId }, mustAnswer: true })

export const batchDeleteCommonMemory = (memIds: string[]) =>
  call(memories.removeMany, { body: { memIds }, mustAnswer: true })

/**
 * Takes the `reqId` of a memory, not its `memId`.
 */
export const getMemorySource = (reqId: string) => call(memories.source, { body: { reqId } })

/** @param signal keeps a later load from taking its place */
export const getTaskMemoryList = (signal?: AbortSignal) => call(taskMemories.list, { signal })

/** Replaces the whole list of an intent. */
export const updateMemory = (memId: string, record: Omit<BodyOf<typeof taskMemories.update>, 'memId'>) =>
  call(taskMemories.update, { body: { memId, ...record, data: record.data.map(asItCame) }, mustAnswer: true })

/**
 * Removes an intent's whole record. `changeIntent` calls this in place of an update when a
 * deletion leaves no entries.
 */
export const deleteAllIntentMemory = (memId: string) => call(taskMemories.remove, { body: { memId }, mustAnswer: true })

/** @param data "key:value" */
export const editQuenbyMemory = (memId: string, data: string) =>
  call(taskMemories.editPersona, { body: { memId, data }, mustAnswer: true })

/**
 * Removes one persona memory, whereas `deleteAllIntentMemory` takes away a whole list.
 */
export const deleteSingleQuenbyMemory = (memId: string) =>
  call(taskMemories.removePersona, { body: { memId }, mustAnswer: true })
