export const EDITOR_ERROR = { failed: -1, aborted: -2, timedOut: -3 } as const

/** Also of a stream that closes before its answer has ended. */
export const CONNECTION_LOST = '网络请求失败'

/** A call that got no answer, or a stream that was refused. Refusals of other calls are answers, with their `code`. */
export class EditorApiError extends Error {
  override readonly name = 'EditorApiError'

  constructor(
    readonly code: (typeof EDITOR_ERROR)[keyof typeof EDITOR_ERROR],
    message: string,
    /** What happened underneath. */
    readonly details?: unknown,
    /** What the user is told. */
    readonly notice = message,
  ) {
    super(message)
  }
}

/** @param signal of the request: it knows better than the error whether the caller or the clock ended it */
export function toEditorApiError(error: unknown, signal?: AbortSignal): EditorApiError {
  if (error instanceof EditorApiError) return error
  if (!signal?.aborted) {
    // the browser's own texts are no use to the user
    const message = error instanceof SyntaxError ? '服务的回答无法读取' : CONNECTION_LOST
    return new EditorApiError(EDITOR_ERROR.failed, message, error)
  }
  return (signal.reason as Error | undefined)?.name === 'TimeoutError'
    ? new EditorApiError(EDITOR_ERROR.timedOut, '请求超时', error)
    : new EditorApiError(EDITOR_ERROR.aborted, '请求被中断', error)
}

/** Why something failed, for the user. */
export const reasonOf = (error: unknown, unknown = '未知错误'): string =>
  error instanceof EditorApiError ? error.notice : (error instanceof Error && error.message) || unknown
