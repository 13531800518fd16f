/*
 * Turns one frame into the next stream state without changing the old one. The event name picks a
 * rule: answer text gathers in pendingAnswer and as a message item, a tool step moves it into
 * reasoning, and done chooses the final answer from what is left and what the frame brings.
 * recordNewLineFrameTiming must see a frame before the reducer does, since finish reads the times
 * it keeps.
 */
import { type Fields, firstText, parseFields, readTime } from '../values'
import {
  cancelNewLineStream,
  mergeNewLineSession,
  onNewLine,
  settle,
  withoutAnswerTexts,
  withStoppedTools,
} from './state'
import { readToolFrame } from './toolFrames'
import type { NewLineFrame, NewLineProcessItem, NewLineStreamState } from './types'

type State = NewLineStreamState
type Rule = (state: State, data: Fields) => State

/** Events whose data may be a plain text. */
const textRules: Record<string, (state: State, data: Fields | undefined, text: string) => State> = {
  reasoning: (state, data, text) => addThought(state, 'reasoning', data ? thoughtOf(data) : text),
  // Status texts are trimmed because each stands alone; reasoning keeps its spaces, as 'a ' and
  // 'b' must join to 'a b'.
  status: (state, data, text) => addThought(state, 'status', (data ? thoughtOf(data) : text).trim()),
  error: fail,
  handoff: (state, data = {}) => ({
    ...settle(state),
    error: {
      reason: firstText(data.reason) || 'handoff',
      message: '抱歉，我刚才开小差了，请刷新再试。',
      payload: data,
    },
  }),
}

const rules: Record<string, Rule> = {
  session: (state, data) =>
    data.chatType === 'new_line' ? { ...state, session: mergeNewLineSession(state.session, data) } : state,
  tool: addToolStep,
  message: addAnswerText,
  done: finish,
  cancelled: cancelNewLineStream,
  stop: cancelNewLineStream,
}

/** The state after one frame. Unknown events change nothing. */
export function reduceNewLineEvent(state: State, { event, data }: NewLineFrame): State {
  const fields = parseFields(data)
  // The own-key check keeps an event named 'constructor' from finding an inherited function.
  const textRule = Object.hasOwn(textRules, event) ? textRules[event] : undefined
  if (textRule) return textRule(state, fields, data)
  const rule = Object.hasOwn(rules, event) ? rules[event] : undefined
  return rule && fields ? rule(state, fields) : state
}

const timed: ReadonlySet<string> = new Set(
  [...Object.keys(textRules), ...Object.keys(rules)].filter((event) => event !== 'session'),
)

/** The service's times tell how long an answer took, whenever its frames arrive. */
export function recordNewLineFrameTiming(state: State, data: Fields | undefined, event: string): State {
  if (!data || !timed.has(event) || data.role === 'user') return state
  const time = readTime(data.timestamp)
  // hasTimingFrame fixes the start even when the first frame had no readable time; a later time
  // doesn't replace it, and finish then reports no duration.
  const firstFrameAtMs = state.hasTimingFrame ? state.firstFrameAtMs : time
  return { ...state, hasTimingFrame: true, firstFrameAtMs, lastFrameAtMs: time }
}

const thoughtOf = ({ message, content, reasoning, text }: Fields): string =>
  firstText(message, content, reasoning, text)

function addThought(state: State, type: 'reasoning' | 'status', text: string): State {
  if (!text) return state
  const isReasoning = type === 'reasoning'
  return {
    ...state,
    processItems: addText(state.processItems, type, text, isReasoning),
    reasoning: isReasoning ? state.reasoning + text : onNewLine(state.reasoning, text),
  }
}

function addText(
  items: NewLineProcessItem[],
  type: 'reasoning' | 'status' | 'message',
  text: string,
  continues: boolean,
): NewLineProcessItem[] {
  const last = items.at(-1)
  // Only the last item can grow, so text after a status line or a tool step starts a new one.
  if (continues && last?.type === type)
    return [...items.slice(0, -1), { ...last, content: (last.content ?? '') + text }]
  return [...items, { id: `new_line_${type}_${items.length}`, type, content: text }]
}

function addAnswerText(state: State, data: Fields): State {
  const { role, content } = parseFields(data.message) ?? data
  if (role !== 'assistant' || typeof content !== 'string' || !content) return state
  return {
    ...state,
    processItems: addText(state.processItems, 'message', content, true),
    pendingAnswer: state.pendingAnswer + content,
  }
}

function addToolStep(state: State, data: Fields): State {
  const tool = readToolFrame(data, state.tools)
  if (!tool) return state
  // A known tool is replaced where it stands and keeps its place in the process; only a new id
  // adds an item.
  const isKnown = state.tools.some(({ id }) => id === tool.id)
  const item: NewLineProcessItem = { id: `new_line_tool_${tool.id}`, type: 'tool', toolId: tool.id }
  return {
    ...state,
    tools: isKnown ? state.tools.map((old) => (old.id === tool.id ? tool : old)) : [...state.tools, tool],
    processItems: isKnown ? state.processItems : [...state.processItems, item],
    // what was said before a tool step was a thought on the way
    reasoning: onNewLine(state.reasoning, state.pendingAnswer),
    pendingAnswer: '',
  }
}

/**
 * The frame's own answer wins over the gathered text. If it repeats that text or is missing, the
 * message items leave the process; if it differs, as 'b' after a streamed 'a', then 'a' stays
 * there and joins reasoning.
 */
function finish(state: State, data: Fields): State {
  const done = parseFields(data.done) ?? data
  const final = firstText(done.answer, done.finalAnswer, done.message, done.content, done.output)
  const { pendingAnswer, firstFrameAtMs = NaN, lastFrameAtMs = NaN } = state
  // A missing time makes this NaN, and NaN >= 0 is false, so neither an unknown nor a negative
  // span is reported.
  const elapsedMs = lastFrameAtMs - firstFrameAtMs
  const isOtherText = final !== '' && final !== pendingAnswer
  return withStoppedTools({
    ...state,
    answer: final || pendingAnswer || state.answer,
    processItems: isOtherText ? state.processItems : withoutFinalText(state),
    reasoning: isOtherText ? onNewLine(state.reasoning, pendingAnswer) : state.reasoning,
    pendingAnswer: '',
    done: true,
    donePayload: elapsedMs >= 0 ? { ...done, elapsedMs } : done,
  })
}

function withoutFinalText({ processItems, pendingAnswer }: State): NewLineProcessItem[] {
  if (pendingAnswer) return withoutAnswerTexts(processItems)
  // Reached when neither the frame nor pendingAnswer has a text, as after 'a', a tool step and an
  // empty done: the last message goes, its text being in reasoning already. At -1 nothing is
  // removed.
  const lastText = processItems.findLastIndex(({ type }) => type === 'message')
  return processItems.filter((_item, position) => position !== lastText)
}

/**
 * The error message takes the answer's place and pendingAnswer is dropped, but the message items
 * stay, so text that had arrived can still be seen in the process. Data that isn't an object
 * becomes the payload's content.
 */
function fail(state: State, data: Fields | undefined, raw: string): State {
  const text = raw.trim()
  const payload = data ?? (text ? { content: text } : {})
  const reason = firstText(payload.reason, payload.code) || 'new_line_error'
  const message = firstText(payload.message, payload.content, payload.reason) || '执行失败'
  return withStoppedTools({
    ...state,
    answer: message,
    pendingAnswer: '',
    done: true,
    error: { reason, message, payload },
  })
}
