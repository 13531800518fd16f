import { useCallback, useEffect, useState } from 'react'
import { ask, onPush } from '../shell/host'
import { applyRecord, type Downloads } from './downloadRules'

type Loading = 'loading' | 'ready' | 'failed'

/** All downloads, as they are at every moment. */
export function useDownloads() {
  const [downloads, setDownloads] = useState<Downloads>({ active: [], history: [] })
  const [loading, setLoading] = useState<Loading>('loading')

  const loadHistory = useCallback(async (): Promise<void> => {
    const history = await ask('download:history')
    setDownloads(({ active }) => ({ active, history }))
  }, [])

  const load = useCallback(async (): Promise<void> => {
    try {
      const loadActive = async (): Promise<void> => {
        const active = await ask('download:list')
        setDownloads(({ history }) => ({ active, history }))
      }
      await Promise.all([loadActive(), loadHistory()])
      setLoading('ready')
      // files go without the application, too; the host tells what it finds
      await ask('download:check-files')
    } catch (error) {
      console.error('初始化下载数据失败:', error)
      setLoading((before) => (before === 'ready' ? before : 'failed'))
    }
  }, [loadHistory])

  useEffect(() => {
    const ends = [
      onPush('download:changed', (record) => setDownloads((before) => applyRecord(before, record))),
      onPush('download:history-changed', () => {
        loadHistory().catch((error: unknown) => console.error('加载已完成下载失败:', error))
      }),
    ]
    void load()
    // the panel's page lives on while the panel is hidden
    const handleReturn = (): void => {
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
