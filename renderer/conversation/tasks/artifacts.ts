/**
 * A task reports each file twice: as an artifact, and as what one of its tools wrote. This pairs the two reports and folds
 * repetitions into one record.
 */
import { asFields, asList, type Fields, firstText, isGiven, parseFields } from '../values'
import type { TaskArtifact } from './types'

/** Fields that name one file only. */
export const IDENTITY_NAMES = [
  'fileId',
  'file_id',
  'filed_id',
  'storageKey',
  'storage_key',
  'sandboxPath',
  'sandbox_path',
  'downloadUrl',
] as const

const textOf = (value: unknown): string => firstText(value).trim()
const pick = (record: Fields, ...names: string[]): unknown => names.map((name) => record[name]).find(isGiven)

const fileIdOf = (record: Fields): string => textOf(pick(record, 'fileId', 'file_id', 'filed_id', 'id'))
const storageKeyOf = (record: Fields): string => textOf(pick(record, 'storageKey', 'storage_key'))
const pathOf = (record: Fields): string => textOf(pick(record, 'sandboxPath', 'sandbox_path'))
const baseNameOf = (record: Fields): string => pathOf(record).split(/[/\\]/).findLast(Boolean) ?? ''

/** Two records with a common value describe the same file. */
export const artifactIdentityKeys = (record: Fields): string[] =>
  IDENTITY_NAMES.map((name) => record[name])
    .filter(isGiven)
    .map(String)

const firstRecords = (value: unknown): Fields[] => asList(value).map((item) => asFields(item) ?? {})

export const getToolArtifacts = (record: Fields): Fields[] =>
  firstRecords(record.toolArtifacts ?? record.tool_artifacts ?? record.tool_artifact)

interface DoneEvent {
  done?: unknown
  data?: unknown
  raw?: unknown
}

/** Negative for what is no payload of a finished task. */
function payloadScore({ artifacts, toolArtifacts, tool_artifacts: others, elapsedMs, totalTokens }: Fields): number {
  const isPayload = [artifacts, toolArtifacts, others].some(Array.isArray) || [elapsedMs, totalTokens].some(isGiven)
  return isPayload ? 2 * asList(artifacts).length + asList(toolArtifacts ?? others).length : -1
}

/** The part of a finished task's last event that tells its files, wherever the service put it. */
export function pickDonePayload(event: DoneEvent): Fields {
  const raw = parseFields(event.raw)
  const places: unknown[] = [event.done, event.data, raw?.done, raw?.data, raw]
  const candidates = places.map(asFields).filter((fields) => fields !== undefined)
  const scores = candidates.map(payloadScore)
  const best = Math.max(...scores)
  return candidates[best < 0 ? 0 : scores.indexOf(best)] ?? {}
}

/** What the tools wrote, completed by the artifacts with the same storage key. */
export function mergeToolArtifacts(payload: Fields): TaskArtifact[] {
  const artifacts = firstRecords(payload.artifacts)
  return getToolArtifacts(payload).map((written) => {
    const key = storageKeyOf(written)
    return { ...(key && artifacts.find((artifact) => storageKeyOf(artifact) === key)), ...written }
  })
}

export function enrichArtifact(artifact: Fields, written: Fields): TaskArtifact {
  const fileId = fileIdOf(artifact) || fileIdOf(written)
  const storageKey = storageKeyOf(artifact) || storageKeyOf(written)
  const isPrimary = artifact.isPrimary ?? artifact.is_primary ?? written.isPrimary ?? written.is_primary
  const either = (...names: string[]): unknown => pick(artifact, ...names) ?? pick(written, ...names) ?? ''
  return {
    ...artifact,
    ...(fileId && { fileId }),
    ...(storageKey && { storageKey }),
    ...(isGiven(isPrimary) || typeof isPrimary === 'boolean' ? { isPrimary } : {}),
    toolCallId: either('toolCallId', 'tool_call_id'),
    toolName: either('toolName', 'tool_name'),
    op: either('op'),
  }
}

interface MatchOptions {
  /** Drops artifacts that no tool names. */
  requireToolArtifactMatch?: boolean
}

/** The record's artifacts, each with the tool that wrote it, and what only a tool has reported. */
export function matchArtifactsToTools(record: Fields, fallback?: unknown, options: MatchOptions = {}): TaskArtifact[] {
  const { requireToolArtifactMatch: isStrict = false } = options
  const written = getToolArtifacts(record)
  const artifacts = firstRecords(Array.isArray(record.artifacts) ? record.artifacts : fallback)
  if (isStrict && written.length === 0) return []
  if (artifacts.length === 0) return written.map((item) => enrichArtifact(item, item))
  if (written.length === 0) return artifacts

  const named = (list: Fields[], name: string): Fields[] => list.filter((item) => baseNameOf(item) === name)
  const writerOf = (artifact: Fields): Fields | undefined => {
    const isSame = (item: Fields): boolean =>
      [fileIdOf, storageKeyOf, pathOf].some((read) => read(artifact) !== '' && read(artifact) === read(item))
    const name = baseNameOf(artifact)
    const byName = name && named(artifacts, name).length === 1 ? named(written, name) : []
    return written.find(isSame) ?? (byName.length === 1 ? byName[0] : undefined)
  }
  const used = new Set<Fields>()
  const matched = artifacts.flatMap((artifact) => {
    const writer = writerOf(artifact)
    if (!writer) return isStrict ? [] : [artifact]
    used.add(writer)
    return [enrichArtifact(artifact, writer)]
  })
  const rest = written.filter((item) => !used.has(item))
  return [...matched, ...rest.map((item) => enrichArtifact(item, item))]
}

export const getRecordArtifacts = (record: object): TaskArtifact[] =>
  matchArtifactsToTools(record as Fields, (record as Fields).artifacts)

/** Each file once, at the place where it was first reported, with all that is known of it. */
export function dedupeArtifacts(list: readonly TaskArtifact[] = []): TaskArtifact[] {
  const result = new Map<number, TaskArtifact>()
  /** Where the file with this value stands; values that a later report replaced lead nowhere. */
  const places = new Map<string, number | undefined>()
  for (const [index, artifact] of list.entries()) {
    const keys = artifactIdentityKeys(artifact)
    const found = keys.map((key) => places.get(key)).filter((place) => place !== undefined)
    if (found.length === 0 && keys.some((key) => places.has(key))) continue
    const same = [...new Set(found)].toSorted((one, other) => one - other)
    const folded: TaskArtifact = Object.assign({}, ...same.map((place) => result.get(place)), artifact)
    for (const place of same) {
      for (const key of artifactIdentityKeys(result.get(place) ?? {})) places.set(key, undefined)
      if (place !== same[0]) result.delete(place)
    }
    const place = same[0] ?? index
    result.set(place, same.length > 0 ? folded : artifact)
    for (const key of keys) places.set(key, undefined)
    for (const key of artifactIdentityKeys(folded)) places.set(key, place)
  }
  return [...result.values()]
}
