/** The service answered, and not with a stream. */
export class TaskStreamHttpError extends Error {
  constructor(
    readonly status: number,
    statusText: string,
  ) {
    super(`Task helper SSE request failed: ${status}${statusText && ` ${statusText}`}`)
  }
}
