import { debounce } from 'lodash-es'
import { useEffect, useState } from 'react'
import { throttleRequest } from './throttleRequest'

interface Options<Params, Result> {
  /** Only `request` runs it; otherwise it also runs once after the first drawing, with `defaultParams`. */
  manual?: boolean
  defaultParams?: Params
  /** Milliseconds. A call runs when no other has followed for so long. */
  debounceWait?: number
  /** Milliseconds. See `throttleRequest`. */
  throttleWait?: number
  onSuccess?: (result: Result) => void
  onFail?: (error: unknown) => void
}

/**
 * Runs an asynchronous function and keeps its state. The function and the callbacks of the first drawing stay, so they
 * must not depend on values that change later.
 */
export function useRequest<Result, Params = void>(
  ask: (params: Params) => Promise<Result>,
  { manual = false, defaultParams, debounceWait, throttleWait, onSuccess, onFail }: Options<Params, Result>,
) {
  const [data, setData] = useState<Result>()
  const [loading, setLoading] = useState(false)
  const [error, setError] = useState<unknown>()

  const [{ begin, request, forget }] = useState(() => {
    /** Resolves whether it succeeded; never rejects. */
    const run = async (params: Params): Promise<boolean> => {
      setLoading(true)
      let result: Result
      try {
        result = await ask(params)
      } catch (failure) {
        setError(failure)
        onFail?.(failure)
        return false
      } finally {
        setLoading(false)
      }
      setData(result)
      onSuccess?.(result)
      return true
    }
    const throttled = throttleWait ? throttleRequest(run, throttleWait) : undefined
    const begin = (): void => {
      if (!manual) void run(defaultParams as Params)
    }
    const request: (params: Params) => void = debounceWait ? debounce(run, debounceWait) : (throttled?.request ?? run)
    return { begin, request, forget: () => throttled?.forget() }
  })
  useEffect(begin, [begin])

  /** `forget` drops a throttled call that still waits. */
  return { data, loading, error, setData, request, forget }
}
