/*
 * Sends a task to the task assistant, or rejoins one that runs, and passes the events of the
 * stream to the caller's handlers. Both entry points lead to openTaskHelperStream, which reads
 * frames until a `done` event, the end of the stream, a failure, too long a silence or an abort by
 * the caller. These paths share the abort signal and `isFinished`, through which `finish` lets at
 * most one of them report.
 */
import { readEventStream, type SkillSelection, type TaskAttachment } from '../../conversation'
import { configuration } from '../../shell/configuration'
import { readPersistedLocale } from '../../shell/state/storedEntry'
import { getDesktopBusinessClientType } from '../../shell/statistics'
import { FrameReader } from './FrameReader'
import type { TaskHelperEvent } from './taskEvents'
import { TaskStreamHttpError } from './TaskStreamHttpError'

export interface TaskStreamRequest {
  /** A number where the conversation has one. */
  chatId: string | number
  text: string
  attachments?: TaskAttachment[]
  skillSelections?: SkillSelection[]
  clientType: string
}

/** At most one of `onDone`, `onUnexpectedClose` and `onError` is called. */
export interface TaskStreamHandlers {
  onEvent?: (event: TaskHelperEvent) => void
  onMessage?: (text: string) => void
  onDone?: () => void
  /** The stream ended, the task may not have. Without this handler it counts as done. */
  onUnexpectedClose?: () => void
  onError?: (error: Error) => void
}

export interface TaskStreamHandle {
  abort: () => void
}

/** Between two words of the service, which says every few seconds that it is there. */
const SILENCE_MS = 30_000

const PATH = 'dirudaredi-general-chat/u/task-assistant/sse/chat'

/** Hands a task to the task assistant and follows it. */
export function startTaskHelperChat(request: TaskStreamRequest, handlers: TaskStreamHandlers): TaskStreamHandle {
  const { chatId, text, attachments = [], skillSelections, clientType } = request
  // JSON leaves out skillSelections when undefined, whereas missing attachments are sent as an
  // empty list.
  const body = JSON.stringify({ chatId, text, attachments, skillSelections, clientType })
  return openTaskHelperStream(`${configuration.serviceOrigin}/${PATH}`, { method: 'POST', body }, handlers)
}

/** Follows the task that runs in a conversation, from its beginning. */
export function reconnectTaskHelperChat(chatId: string | number, handlers: TaskStreamHandlers): TaskStreamHandle {
  const address = `${configuration.serviceOrigin}/${PATH}/reconnect?chatId=${encodeURIComponent(String(chatId))}`
  return openTaskHelperStream(address, { method: 'GET' }, handlers)
}

export function openTaskHelperStream(
  address: string,
  request: { method: 'GET' | 'POST'; body?: string },
  handlers: TaskStreamHandlers,
): TaskStreamHandle {
  const cancel = new AbortController()
  const { signal } = cancel
  const frames = new FrameReader()
  let isFinished = false
  let silence: ReturnType<typeof setTimeout> | undefined
  const finish = (tell: (() => void) | undefined): void => {
    clearTimeout(silence)
    // An abort by the caller is reported to nobody, nor is an error that follows from it. For the
    // same reason `finish` has to come before `cancel.abort()` below: the other way round the
    // handler would never be called.
    if (isFinished || signal.aborted) return
    isFinished = true
    tell?.()
  }

  const handleFrame = (events: TaskHelperEvent[]): void => {
    // Found out before the loop, so text in the same frame as `done` reaches onEvent but not
    // onMessage.
    const isDone = events.some(({ type }) => type === 'done')
    for (const event of events) {
      handlers.onEvent?.(event)
      if (!isDone && event.type === 'assistant_content' && event.content) handlers.onMessage?.(event.content)
    }
    if (!isDone) return
    finish(handlers.onDone)
    cancel.abort()
  }

  const watchSilence = (): void => {
    clearTimeout(silence)
    silence = setTimeout(() => {
      finish(handlers.onUnexpectedClose ?? handlers.onDone)
      cancel.abort()
    }, SILENCE_MS)
  }
  signal.addEventListener('abort', () => clearTimeout(silence))

  const read = async (): Promise<void> => {
    const clientType = await getDesktopBusinessClientType()
    // The caller may have aborted while the client type was awaited; then no request goes out.
    if (signal.aborted) return
    watchSilence()
    await readEventStream({
      ...request,
      address,
      fetch,
      signal,
      headers: {
        'Content-Type': 'application/json',
        Accept: 'text/event-stream',
        Botweb: '0',
        'Lang-Code': readPersistedLocale(),
        clientType,
      },
      onOpen: ({ ok, status, statusText }) => {
        // Keeps the status, by which isConnectionLost tells 429 and 500 upwards from other
        // answers.
        if (!ok) throw new TaskStreamHttpError(status, statusText)
      },
      onFrame: (frame) => {
        // Drops whatever is still delivered after an abort, also after the one that follows
        // `done`.
        if (signal.aborted) return
        // Restarted before the frame is read, so that a ping which FrameReader holds back still
        // counts as a sign of life.
        watchSilence()
        handleFrame(frames.read(frame))
      },
    })
    // Reached without `done`, this means the stream just ended; after `done` it does nothing.
    finish(handlers.onUnexpectedClose ?? handlers.onDone)
  }
  read().catch((error: unknown) =>
    finish(() => handlers.onError?.(error instanceof Error ? error : new Error(String(error)))),
  )
  return { abort: () => cancel.abort() }
}
