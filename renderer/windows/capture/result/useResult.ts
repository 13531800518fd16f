/*
 * Runs the request that belongs to a result type and turns its outcome into one state for display.
 * The effect starts again when the type, the image or the attempt changes, and its cleanup aborts
 * the request before.
 */
import { useEffect, useState } from 'react'
import { failureText } from '../../../shell/api'
import { explainImage, ocrImage, translateImage } from '../captureApi'

export type ResultType = 'OPERATION_OCR' | 'OPERATION_TRANSLATE' | 'OPERATION_ANALYSIS'

export interface CaptureResult {
  loading: boolean
  text: string
  /** Address of the translated picture. */
  image?: string
  /** There is a reason in place of a result. */
  failed?: boolean
}

const NOTHING = '没有识别到内容'
const FAILED = '前方拥挤，请稍后重试'

const waiting: CaptureResult = { loading: true, text: '' }

/** What the service says about a region. */
export function useResult(type: ResultType, image: Uint8Array<ArrayBuffer>): CaptureResult & { retry: () => void } {
  const [attempt, setAttempt] = useState(0)
  const [result, setResult] = useState(waiting)
  useEffect(() => {
    const stop = new AbortController()
    const { signal } = stop
    const show = (shown: Omit<CaptureResult, 'loading'>): void => {
      // A late reply to an aborted request must not replace the result of its successor.
      if (!signal.aborted) setResult({ loading: false, ...shown })
    }
    const ask = async (): Promise<void> => {
      // `||` rather than `??`, so that an empty text also gives the notice.
      if (type === 'OPERATION_OCR') return show({ text: (await ocrImage(image, signal)) || NOTHING })
      if (type === 'OPERATION_TRANSLATE') {
        const translated = await translateImage(image, signal)
        return show({ image: translated?.image, text: translated?.text || NOTHING })
      }
      // The callback may never run; then the notice has to end the loading.
      let isEmpty = true
      await explainImage(image, signal, (text) => {
        isEmpty = false
        // Replaces the text shown before, and the first call already ends the loading state.
        show({ text })
      })
      if (isEmpty) show({ text: NOTHING })
    }
    ask().catch((error: unknown) => {
      // An abort may reject the request itself, which is no failure to show.
      if (signal.aborted) return
      console.warn('The region got no answer', error)
      show({ text: failureText(error, FAILED) || FAILED, failed: true })
    })
    return () => stop.abort()
  }, [type, image, attempt])
  const retry = (): void => {
    setResult(waiting)
    // Its value means nothing; a change makes the effect run again with the same type and image.
    setAttempt(attempt + 1)
  }
  return { ...result, retry }
}
