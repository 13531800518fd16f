/*
 * Keeps the active and the finished downloads in state, fed by two sources: answers to requests
 * and news that the host pushes. On mounting it subscribes, then loads a first portion of the
 * history, then all of it. News goes through applyRecord, while an answer replaces one list and
 * leaves the other as it is.
 */
import { useCallback, useEffect, useState } from 'react'
import { ask, onPush } from '../shell/host'
import { applyRecord, type Downloads } from './downloadRules'

/** So many fill a window; the others follow. */
const FIRST = 20

/** All downloads, as they are at every moment. */
export function useDownloads() {
  const [downloads, setDownloads] = useState<Downloads>({ active: [], history: [] })
  const [loading, setLoading] = useState<'loading' | 'ready' | 'failed'>('loading')

  // The update takes the active list from the state of that moment, so news that came during the
  // request isn't lost from it.
  const loadHistory = useCallback(
    (most?: number): Promise<void> =>
      ask('download:history', most).then((history) => setDownloads(({ active }) => ({ active, history }))),
    [],
  )
  const load = useCallback(
    (first?: number): Promise<void> => {
      const loadActive = ask('download:list').then((active) => setDownloads(({ history }) => ({ active, history })))
      // 'ready' is set before the full history is asked for, so the first portion shows without
      // waiting for the rest. Without a number the history is already complete, and the second
      // request is skipped.
      return Promise.all([loadActive, loadHistory(first)])
        .then(() => setLoading('ready'))
        .then(() => (first === undefined ? undefined : loadHistory()))
        .then(() => ask('download:check-files')) // files go without the application, too
        .catch((error: unknown) => {
          console.error('初始化下载数据失败:', error)
          // Once something has been shown, a later failure is only logged and the list stays.
          setLoading((before) => (before === 'ready' ? before : 'failed'))
        })
    },
    [loadHistory],
  )

  useEffect(() => {
    const ends = [
      onPush('download:changed', (record) => setDownloads((before) => applyRecord(before, record))),
      onPush('download:history-changed', () => {
        loadHistory().catch((error: unknown) => console.error('加载已完成下载失败:', error))
      }),
    ]
    void load(FIRST)
    // the panel's page lives on while the panel is hidden
    const handleReturn = (): void => {
      // On return everything is loaded afresh, and the host checks the files again.
      if (document.visibilityState === 'visible') void load()
    }
    document.addEventListener('visibilitychange', handleReturn)
    return () => {
      for (const end of ends) end()
      document.removeEventListener('visibilitychange', handleReturn)
    }
  }, [load, loadHistory])

  return { ...downloads, loading, load }
}
