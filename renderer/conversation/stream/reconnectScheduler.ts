export interface ReconnectScheduler {
  /** False: refused, because a try is already waiting or none is left. */
  schedule: (key: string, action: (key: string) => void) => boolean
  cancel: () => void
  /** Gives back all tries. */
  reset: () => void
  hasPending: () => boolean
}

/** Spaces the tries to return to an answer: each waits twice as long as the one before. */
export function createReconnectScheduler(maxRetries = 3, baseDelayMs = 500): ReconnectScheduler {
  let timer: ReturnType<typeof setTimeout> | undefined
  let attempts = 0
  let heldKey = ''

  const cancel = () => {
    clearTimeout(timer)
    timer = undefined
  }
  const reset = () => {
    cancel()
    attempts = 0
    heldKey = ''
  }
  return {
    schedule(key, action) {
      if (!key) return false
      if (key !== heldKey) reset()
      if (timer !== undefined || attempts >= maxRetries) return false
      heldKey = key
      timer = setTimeout(
        () => {
          timer = undefined
          action(key)
        },
        baseDelayMs * 2 ** attempts,
      )
      attempts += 1
      return true
    },
    cancel,
    reset,
    hasPending: () => timer !== undefined,
  }
}
