const pause = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms))

/**
 * The first call runs at once. Those that come before `wait` is over, or while it still runs, become one more run with
 * the newest parameters, unless the first one succeeded: then its work is done.
 * @param run resolves whether it succeeded
 */
export function throttleRequest<Params>(run: (params: Params) => Promise<boolean>, wait: number) {
  let isPaused = false
  let waiting: [Params] | undefined

  const start = async (params: Params): Promise<void> => {
    isPaused = true
    const [isDone] = await Promise.all([run(params), pause(wait)])
    isPaused = false
    const next = waiting
    waiting = undefined
    if (next && !isDone) void start(...next)
  }
  return {
    request: (params: Params): void => {
      if (isPaused) waiting = [params]
      else void start(params)
    },
    /** Drops the call that still waits. */
    forget: (): void => {
      waiting = undefined
    },
  }
}
