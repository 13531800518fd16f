/*
 * Stands in for a task in which an assistant uses forty tools and then writes a long answer. Its
 * prepared messages go into the store under the key "task", and the screen draws the list inside
 * the scrolling viewport. The caller passes a growing text to taskAfter, which derives the whole
 * conversation from its length and replaces the store's messages.
 */
import { TaskHelperMessageList } from '../renderer/answers/taskList/TaskHelperMessageList'
import { ConversationViewport } from '../renderer/answers/viewport/ConversationViewport'
import { useTaskHelperStore } from '../renderer/conversation/tasks/store'
import type { TaskHelperMessage } from '../renderer/conversation/tasks/types'

const CALLS = 40
const CALLS_IN_STAGE = 5
const tools = ['web_search', 'read_file', 'execute_code', 'write_file', 'browser_navigate']

const question: TaskHelperMessage = { id: 'q', role: 'user', content: '写一本系统设计手册' }
const result = JSON.stringify({ content: '一行结果\n'.repeat(400) })

/**
 * A call keeps its id whether running or finished, so the finished message takes the place of the
 * streaming one. Tools repeat in turn: index 7 gives tools[2], execute_code.
 */
function callAt(index: number, isFinished: boolean): TaskHelperMessage {
  const toolName = tools[index % tools.length] ?? ''
  const input = { path: `/workspace/${index}.md`, query: '系统设计' }
  return {
    id: `call-${index}`,
    role: 'tool',
    content: isFinished ? result : '',
    streaming: !isFinished,
    tool: { phase: isFinished ? 'result' : 'start', toolName, toolCallId: `${index}` },
    metadata: { toolInput: input },
  }
}
const words = (index: number): TaskHelperMessage => ({
  id: `words-${index}`,
  role: 'assistant',
  content: `第 ${index / CALLS_IN_STAGE} 步做完了。`,
})
/**
 * Built once, so successive updates hand the list the same message objects for calls that are
 * already finished.
 */
const finished = Array.from({ length: CALLS }, (_, index) => callAt(index, true))
const said = Array.from({ length: CALLS }, (_, index) => words(index))

export const TaskScreen = () => (
  <div style={{ height: '100vh' }}>
    <ConversationViewport followKey="task">
      <TaskHelperMessageList scrollManagedByHost />
    </ConversationViewport>
  </div>
)

/** The task's conversation when so much of its text has come: its first tenth stands for the time of the tools. */
export function taskAfter(text: string, done: boolean, length: number): void {
  // With a length of 1000, a text of 50 characters gives 20 finished calls; from 100 on, Math.min
  // holds it at 40.
  const calls = Math.min(CALLS, Math.floor((text.length / length) * CALLS * 10))
  // Words come before calls 5, 10, 15 and so on, closing the five before them; the first call has
  // none.
  const steps = finished
    .slice(0, calls)
    .flatMap((call, index) => (index > 0 && index % CALLS_IN_STAGE === 0 ? [said[index]!, call] : [call]))
  const answer: TaskHelperMessage = {
    id: 'answer',
    role: 'assistant',
    content: text.slice(0, (text.length - length / 10) / 0.9),
    streaming: !done,
    ...(done && { metadata: { finishReason: 'stop' } }),
  }
  const isWorking = calls < CALLS
  const messages = [question, done ? ended : running, ...steps, isWorking ? callAt(calls, false) : answer]
  useTaskHelperStore.getState().setMessages('task', messages, { isAnswering: !done })
}
const running: TaskHelperMessage = {
  id: 's',
  role: 'status',
  content: '',
  status: 'running',
  metadata: { hasSseFrame: true, startAtMs: Date.now() },
}
/**
 * Keeps the id of the running status, so it replaces that message instead of adding a second.
 */
const ended: TaskHelperMessage = { ...running, status: 'done' }
