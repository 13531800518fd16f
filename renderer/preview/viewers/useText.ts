import { useEffect, useState } from 'react'
import { readTexts } from './decodeText'
import type { ViewerProps } from './viewers'

/** Undefined while it is read. */
export function useText({ data, onFail }: Pick<ViewerProps, 'data' | 'onFail'>): string | undefined {
  const [text, setText] = useState<string>()
  useEffect(() => {
    const shown = new AbortController()
    readTexts(data, shown.signal).then(
      (texts) => shown.signal.aborted || setText(texts.join('')),
      (error: unknown) => shown.signal.aborted || onFail(error),
    )
    return () => shown.abort()
  }, [data, onFail])
  return text
}
