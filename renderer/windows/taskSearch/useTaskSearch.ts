/*
 * Keeps the conversation list, the query, the choice and the progress of loading and opening. Rows
 * come from a load or from a push, pass through `uniqueRows`, and are filtered by `findRows`
 * whenever they or the query change. A focus push clears the last search, loads the list again and
 * then calls `onShown`.
 */
import { useCallback, useEffect, useMemo, useRef, useState } from 'react'
import type { TaskSearchRow } from '../../../shared/channels/workbench'
import { ask, onPush } from '../../shell/host'
import { findRows, uniqueRows } from './searchRows'

const LOAD_FAILED = '历史对话加载失败，请重试'
const OPEN_FAILED = '打开失败，请重试'

/** What the search window knows and does. It lives on while the window is hidden; each time it shows, it begins anew. */
export function useTaskSearch(onShown: () => void) {
  const [rows, setRows] = useState<TaskSearchRow[]>([])
  const [query, setQuery] = useState('')
  const [active, setActive] = useState(0)
  const [loading, setLoading] = useState(true)
  const [opening, setOpening] = useState(false)
  const [error, setError] = useState('')
  /** Why a conversation didn't open. Its row stays, to be pressed again. */
  const [refusal, setRefusal] = useState('')
  // Number of the latest load. If load 2 starts while 1 is under way, the answer to 1 finds a 2
  // here and changes neither rows, error nor `loading`.
  const newest = useRef(0)
  const searchable = useMemo(() => rows.map((row) => ({ row, name: row.title.toLocaleLowerCase() })), [rows])
  const results = useMemo(() => findRows(searchable, query), [searchable, query])

  const load = useCallback((): Promise<void> => {
    const turn = ++newest.current
    const isCurrent = (): boolean => turn === newest.current
    return ask('task-search:list')
      .then(
        (list) => {
          if (isCurrent()) setRows(uniqueRows(list))
        },
        (reason: unknown) => {
          console.warn('The conversations could not be loaded', reason)
          if (!isCurrent()) return
          setRows([])
          setError(LOAD_FAILED)
        },
      )
      .finally(() => {
        if (isCurrent()) setLoading(false)
      })
  }, [])

  // The first load doesn't need this, since the states begin as loading and without an error.
  const reload = useCallback((): void => {
    setLoading(true)
    setError('')
    void load()
  }, [load])

  useEffect(() => {
    void load()
    const ends = [
      onPush('task-search:rows', (list) => setRows(uniqueRows(list))),
      onPush('task-search:focus', () => {
        setQuery('')
        setActive(0)
        // An open from the last showing may still wait for its answer, and the rows have to be
        // usable at once.
        setOpening(false)
        setRefusal('')
        reload()
        onShown()
      }),
    ]
    return () => {
      for (const end of ends) end()
    }
  }, [load, reload, onShown])

  const search = (text: string): void => {
    setQuery(text)
    // The old index would point at some other row of the new results.
    setActive(0)
    setRefusal('')
  }

  /** The host closes the window when the conversation is open. */
  const open = async (row: TaskSearchRow | undefined): Promise<void> => {
    if (opening || !row) return
    setOpening(true)
    setRefusal('')
    try {
      // A refusal comes back as an answer, with or without its reason; a failed request throws.
      // Both end in a `refusal` to show.
      const { success, error: reason } = await ask('task-search:open', row.id)
      if (!success) setRefusal(reason || OPEN_FAILED)
    } catch (reason) {
      console.warn('The conversation could not be opened', reason)
      setRefusal(OPEN_FAILED)
    }
    // Reached after a success, a refusal and a failure alike, as the `catch` lets nothing through.
    setOpening(false)
  }

  return { query, search, results, active, setActive, loading, opening, error, refusal, reload, open }
}
