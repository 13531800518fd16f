import { createParser } from 'eventsource-parser'
import type { AnswerOf, BodyOf, Endpoint, Id } from '../../../shared/service/endpoint'
import { editor, type EditorApiResponse, EDITOR_SUCCESS } from '../../../shared/service/editor'
import { parseWithoutNulls } from '../../../shared/nulls'
import { type Arguments, requestTo } from '../../shell/api/requestTo'
import { isSignInEnded, tellSignInEnded } from '../../shell/api/signInEnded'
import { sendWithProgress } from '../../uploads'
import type { EditorBaseParam } from '../records'
import { writeBaseParam } from './baseParamHeader'
import { editorMessage } from './editorMessage'
import { EDITOR_ERROR, EditorApiError, toEditorApiError } from './EditorApiError'

const TIME_LIMIT_MS = 600_000
const RETRIES = 3
const RETRY_DELAY_MS = 1_000

export interface ApiServiceConfig {
  businessId?: Id
  /** Of the conversation that the client works for. */
  baseParam?: EditorBaseParam
}

type Sent<E> = Arguments<E>[0]

interface Attempts {
  /** Hears how much of the body has gone, 0 to 1. */
  onProgress?: (share: number) => void
  /** Is asked before a request that got no answer is sent again. If it refuses, the call rejects and tells the user nothing. */
  mayRepeat?: () => Promise<boolean>
}

interface PreparedRequest {
  address: string
  method: string
  headers: Record<string, string>
  body?: BodyInit
  signal: AbortSignal
}

/**
 * A client of the editor service. Whatever the service answers resolves, refusals too, with their code; without an
 * answer a call rejects with an `EditorApiError`. Both have been told to the user by then.
 */
export class BaseApiService {
  constructor(protected readonly config: ApiServiceConfig = {}) {}

  protected async call<E extends Endpoint>(
    endpoint: E,
    sent: Sent<E>,
    attempts?: Attempts,
  ): Promise<EditorApiResponse<AnswerOf<E>>> {
    const answer = await this.send(endpoint.path, await this.prepare(endpoint, sent), attempts)
    return answer as EditorApiResponse<AnswerOf<E>>
  }

  /**
   * Hands over the records of an event stream as they come. It isn't begun again, and says nothing to the user. One that
   * `signal` ends resolves; one that is refused, brings no record, breaks or outlasts the time limit rejects with an
   * `EditorApiError`.
   */
  protected async stream<E extends Endpoint, Event>(
    endpoint: E,
    body: BodyOf<E>,
    onEvent: (event: Event) => void,
    signal?: AbortSignal,
  ): Promise<void> {
    const headers = { Accept: 'text/event-stream', 'Cache-Control': 'no-cache' }
    const request = await this.prepare(endpoint, { body, signal, headers } as unknown as Sent<E>)
    try {
      const response = await fetch(request.address, request)
      if (!response.ok) throw httpError(response.status, response.statusText)
      await readRecords(response.body, (record) => {
        if (!signal?.aborted) onEvent(record as Event)
      })
    } catch (error) {
      if (signal?.aborted) return
      void tellSignInEnded()
      throw toEditorApiError(error, request.signal)
    }
  }

  private async prepare<E extends Endpoint>(endpoint: E, sent: Sent<E>): Promise<PreparedRequest> {
    const { businessId, baseParam } = this.config
    const given = sent as { body?: { requestId?: string }; query?: { requestId?: string } }
    // calls that belong together bring the same id
    const requestId = given.body?.requestId ?? given.query?.requestId ?? crypto.randomUUID()
    const body = given.body && endpoint.encoding === 'json' ? { ...given.body, requestId } : given.body
    const request = requestTo(endpoint, ...([{ ...sent, body }] as unknown as Arguments<E>))

    const writtenBaseParam = baseParam && (await writeBaseParam(baseParam))
    const timeLimit = AbortSignal.timeout(TIME_LIMIT_MS)

    const url = new URL(request.address)
    url.search = request.query ?? ''
    if (baseParam?.chatId) url.searchParams.set('chatId', String(baseParam.chatId))
    if (baseParam?.sid && endpoint === editor.history) url.searchParams.set('sid', baseParam.sid)
    return {
      method: request.method,
      address: url.href,
      headers: {
        businessId: 'Ondrel',
        'X-Requested-With': 'XMLHttpRequest',
        'X-Cross-Origin-Auth': 'true',
        'X-Request-Id': requestId,
        ...(businessId && { 'X-Auth-businessId': String(businessId) }),
        ...(baseParam?.ssoSessionId && { 'x-auth-ssosessionid': baseParam.ssoSessionId }),
        ...(writtenBaseParam && { 'X-Auth-baseParam': writtenBaseParam }),
        ...request.headers,
      },
      body: request.body,
      signal: request.signal ? AbortSignal.any([request.signal, timeLimit]) : timeLimit,
    }
  }

  /** A notice takes the place of the one about the same call before. */
  protected tell(content: string, path: string): void {
    if (isSignInEnded()) return // that is told already, at the same place
    editorMessage.error({ content, key: path })
    void tellSignInEnded()
  }

  private async send(
    path: string,
    request: PreparedRequest,
    { onProgress, mayRepeat }: Attempts = {},
  ): Promise<EditorApiResponse> {
    const tell = (content: string): void => this.tell(content, path)
    for (let retries = RETRIES; ; retries--) {
      try {
        const answer = await sendOnce(request, onProgress)
        if (answer.code !== EDITOR_SUCCESS) tell(refusalOf(answer))
        return answer
      } catch (error) {
        const failure = toEditorApiError(error, request.signal)
        if (retries > 0 && failure.code === EDITOR_ERROR.failed) {
          await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS))
          if (mayRepeat && !(await mayRepeat())) throw failure
          continue
        }
        if (failure.code !== EDITOR_ERROR.aborted) tell(failure.notice)
        throw failure
      }
    }
  }
}

async function sendOnce(request: PreparedRequest, onProgress?: (share: number) => void): Promise<EditorApiResponse> {
  const { address, headers, body, signal } = request
  let text: string
  if (onProgress) {
    const answer = await sendWithProgress(address, headers, body as FormData, { signal, onProgress })
    if (answer.status !== 200) throw httpError(answer.status)
    text = answer.text
  } else {
    const response = await fetch(address, request)
    if (!response.ok) throw httpError(response.status, response.statusText)
    text = await response.text()
  }
  return parseWithoutNulls(text) as EditorApiResponse
}

function httpError(status: number, text = ''): EditorApiError {
  const notice = `服务出错了，请稍后再试（${status}）`
  return new EditorApiError(EDITOR_ERROR.failed, `HTTP ${status}: ${text}`, undefined, notice)
}

/** Why the service has refused a call, for the user. */
export const refusalOf = ({ code, message }: EditorApiResponse): string => message || `请求失败 (${code})`

/**
 * Hands over the records behind "data:", a line each. Other lines, and what is no record ("[DONE]"), don't count. Rejects
 * when none came.
 */
async function readRecords(body: Response['body'], onRecord: (record: unknown) => void): Promise<void> {
  let hasRecords = false
  let textBeforeRecords = ''
  const parser = createParser({
    onEvent({ data }) {
      const record = readRecord(data)
      if (!record) return
      hasRecords = true
      onRecord(record)
    },
  })
  for await (const piece of body?.pipeThrough(new TextDecoderStream()) ?? []) {
    if (!hasRecords) textBeforeRecords += piece
    // The parser waits for an empty line, which the service needn't send between its records.
    parser.feed(piece.replaceAll('\n', '\n\n'))
  }
  if (!hasRecords) throw unansweredError(textBeforeRecords)
}

/** The service refuses a stream with HTTP 200, and sends its usual envelope in place of the events. */
function unansweredError(body: string): EditorApiError {
  const envelope = readRecord(body) as EditorApiResponse | undefined
  const isRefusal = envelope?.code !== undefined && envelope.code !== EDITOR_SUCCESS
  return new EditorApiError(EDITOR_ERROR.failed, isRefusal ? refusalOf(envelope) : '服务没有给出回答', envelope)
}

function readRecord(text: string): unknown {
  try {
    return parseWithoutNulls(text)
  } catch {
    return undefined
  }
}
