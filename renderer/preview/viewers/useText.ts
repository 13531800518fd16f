/*
 * Reads a file's text in an effect and keeps it in state as pieces, or joined; an aborted reading
 * reports neither text nor failure.
 */
import { useEffect, useMemo, useState } from 'react'
import { readTexts } from './decodeText'
import type { ViewerProps } from './viewers'

type TextFile = Pick<ViewerProps, 'data' | 'onFail'>

/** The text in pieces; undefined while it is read. */
export function useTexts({ data, onFail }: TextFile): string[] | undefined {
  const [texts, setTexts] = useState<string[]>()
  useEffect(() => {
    const shown = new AbortController()
    readTexts(data, shown.signal).then(
      (read) => shown.signal.aborted || setTexts(read),
      (error: unknown) => shown.signal.aborted || onFail(error),
    )
    // Runs when the file changes or the component goes, so a late answer cannot overwrite newer
    // text.
    return () => shown.abort()
  }, [data, onFail])
  return texts
}

/** Undefined while it is read. */
export function useText(file: TextFile): string | undefined {
  const texts = useTexts(file)
  return useMemo(() => texts?.join(''), [texts])
}
