import type { TaskArtifactRecord } from '../../shared/service/taskAssistant'

/** What an answer consists of, in order. The same steps are streamed when asked and stored for the history. */
export type AnswerStep = TextStep | ToolStep | StageStep | FileStep | BlockStep | FrameStep | ReportStep | FailureStep

export interface TextStep {
  /**
   * reasoning: the assistant's thoughts; status: what it is about to do; text: the answer; replacement: what stands in
   * place of all text before it; spoken: a text that comes with its sound (both in the older protocol only).
   */
  kind: 'reasoning' | 'status' | 'text' | 'replacement' | 'spoken'
  text: string
}

export interface ToolStep {
  kind: 'tool'
  name: string
  /** How long it takes. */
  seconds: number
  input: Record<string, unknown>
  /** A text may hold anything, broken JSON too. */
  result: Record<string, unknown> | string
  hasFailed?: boolean
}

/** Tasks only: a title for all that comes up to the next one. */
interface StageStep {
  kind: 'stage'
  title: string
}

/** Tasks only: a file that the tool before it has written. */
export interface FileStep {
  kind: 'file'
  /** Where it lies in the task's own machine. */
  path: string
  isPrimary: boolean
  /** Its text, or "@NAME" for one of the stored samples. Word documents are written from Markdown. */
  content: string
  /** How many pages, slides or sheets it has. */
  pageCount?: number
  /** Known once the file is stored. */
  record?: TaskArtifactRecord
}

/** Older protocol only: a block about the answer that travels among the pieces of its text. */
export interface BlockStep {
  kind: 'block'
  name: string
  /** As it was written, for it may be broken on purpose. */
  content: string
  /** How long nothing comes before it. */
  seconds?: number
}

/** Older protocol only: a frame that is sent as it stands. An answer whose last step it is ends with it. */
interface FrameStep {
  kind: 'frame'
  text: string
}

/** One object of a research report's stream. */
export interface ReportFrame {
  type: string
  data: unknown
  /** 20002: no more reports today. */
  code?: number
  message?: string
}

export interface ReportStep {
  kind: 'report'
  frame: ReportFrame
  /** How long nothing comes before it. */
  seconds: number
}

/** Ends the answer. */
interface FailureStep {
  kind: 'failure'
  reason: string
  message: string
}

const HEADING = /^=== *(\w+) *(.*)$/

/**
 * Reads an answer from its text form: every step begins with a line "=== reasoning", "=== status", "=== text",
 * "=== replacement", "=== spoken", "=== tool NAME SECONDS" (with "failed" behind it, if so; followed by {"input": …, "result": …}),
 * "=== stage TITLE", "=== file PATH" (with "primary" and "pages=N" behind it), "=== block NAME SECONDS", "=== frame" or
 * "=== failure REASON".
 */
export function readSteps(source: string): AnswerStep[] {
  const steps: AnswerStep[] = []
  let heading: [kind: string, rest: string] | undefined
  let lines: string[] = []
  const finish = () => {
    if (heading) steps.push(readStep(...heading, lines.join('\n').trim()))
    lines = []
  }
  for (const line of source.split('\n')) {
    const [, kind, rest = ''] = HEADING.exec(line) ?? []
    if (kind) {
      finish()
      heading = [kind, rest]
    } else lines.push(line)
  }
  finish()
  return steps
}

const TEXT_KINDS: string[] = ['reasoning', 'status', 'text', 'replacement', 'spoken'] satisfies TextStep['kind'][]
const isTextKind = (kind: string): kind is TextStep['kind'] => TEXT_KINDS.includes(kind)

function readStep(kind: string, rest: string, text: string): AnswerStep {
  if (isTextKind(kind)) return { kind, text }
  if (kind === 'block') {
    const [name = '', seconds] = rest.split(' ')
    return { kind, name, content: text, ...(seconds && { seconds: Number(seconds) }) }
  }
  if (kind === 'frame') return { kind, text }
  if (kind === 'failure') return { kind, reason: rest, message: text }
  if (kind === 'stage') return { kind, title: rest }
  if (kind === 'file') return readFile(rest, text)
  if (kind !== 'tool') throw new Error(`An answer has no step "${kind}"`)
  const [name = '', seconds = '1', state] = rest.split(' ')
  const { input, result } = JSON.parse(text) as Pick<ToolStep, 'input' | 'result'>
  return { kind, name, seconds: Number(seconds), input, result, ...(state === 'failed' && { hasFailed: true }) }
}

function readFile(heading: string, content: string): FileStep {
  // names may hold blanks
  const [, path = '', primary, pages] = /^(.*?)( primary)?(?: pages=(\d+))?$/.exec(heading) ?? []
  const isPrimary = primary !== undefined
  return { kind: 'file', path, isPrimary, content, ...(pages && { pageCount: Number(pages) }) }
}

const isText = (step: AnswerStep): step is TextStep => isTextKind(step.kind)

/** Joins neighbouring pieces of the same text. A replacement takes the place of the one before, so each stands alone. */
export function joinSteps(pieces: AnswerStep[]): AnswerStep[] {
  const steps: AnswerStep[] = []
  for (const piece of pieces) {
    const last = steps.at(-1)
    if (isText(piece) && piece.kind !== 'replacement' && last?.kind === piece.kind) last.text += piece.text
    else steps.push({ ...piece })
  }
  return steps
}
