/** What goes with the questions of a conversation without being chosen in the composer. */
import { getDefaultStore, useAtom, useAtomValue } from 'jotai'
import { useEffect, useRef } from 'react'
import {
  buttonsInfo,
  chatWithSearchAtom,
  chatWithTaskMemoryAtom,
  curDialogRound,
  taskMemoryConfigAtom,
} from '../../conversation'
import { getTaskMemoryConfig, isCancelled } from '../../shell/api'

const { set } = getDefaultStore()

async function loadCatalogue(): Promise<void> {
  try {
    set(taskMemoryConfigAtom, (await getTaskMemoryConfig()) ?? null)
  } catch (error) {
    if (!isCancelled(error)) console.warn('getTaskMemoryConfig err', error)
  }
}

/** Loads the catalogue of task memories; a new conversation that changes its capability gives up the chosen one. */
export function useTaskMemorySync(): void {
  const { buttonsName } = useAtomValue(buttonsInfo)
  const round = useAtomValue(curDialogRound)
  const seen = useRef('')

  useEffect(() => void loadCatalogue(), [])
  useEffect(() => {
    if (round === 0 && buttonsName !== seen.current) set(chatWithTaskMemoryAtom, {})
    seen.current = buttonsName
  }, [buttonsName, round])
}

/** Web search comes back the first time it is found switched off; from then on the choice stands. */
export function useWebSearchDefault(): void {
  const [searches, setSearches] = useAtom(chatWithSearchAtom)
  const wasRestored = useRef(false)
  useEffect(() => {
    if (searches || wasRestored.current) return
    wasRestored.current = true
    setSearches(true)
  }, [searches, setSearches])
}
