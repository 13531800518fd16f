/**
 * Keeps a copy of a value that the host owns: hears every push and asks for the value of now. A push that comes before
 * the answer is newer than it.
 */
export function mirrorHost<T>(
  subscribe: (take: (value: T) => void) => () => void,
  request: () => Promise<T>,
  take: (value: T) => void,
): () => void {
  let isAnswerWanted = true
  const end = subscribe((value) => {
    isAnswerWanted = false
    take(value)
  })
  request().then(
    (value) => {
      if (isAnswerWanted) take(value)
    },
    (error: unknown) => console.warn('The host did not tell its state', error),
  )
  return () => {
    isAnswerWanted = false
    end()
  }
}
