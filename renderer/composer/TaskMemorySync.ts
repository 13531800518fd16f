import { getDefaultStore, useAtomValue } from 'jotai'
import { useEffect, useRef } from 'react'
import { getTaskMemoryConfig, isCancelled } from '../shell/api'
import { buttonsInfo, chatWithTaskMemoryAtom, curDialogRound, taskMemoryConfigAtom } from '../shell/atoms'

const { set } = getDefaultStore()

async function loadCatalogue(): Promise<void> {
  try {
    set(taskMemoryConfigAtom, (await getTaskMemoryConfig()) ?? null)
  } catch (error) {
    if (!isCancelled(error)) console.warn('getTaskMemoryConfig err', error)
  }
}

/** Draws nothing: loads the catalogue of task memories, and drops the chosen one when a new conversation changes its capability. */
export function TaskMemorySync(): null {
  const { buttonsName } = useAtomValue(buttonsInfo)
  const round = useAtomValue(curDialogRound)
  const seen = useRef('')

  useEffect(() => void loadCatalogue(), [])
  useEffect(() => {
    if (round === 0 && buttonsName !== seen.current) set(chatWithTaskMemoryAtom, {})
    seen.current = buttonsName
  }, [buttonsName, round])
  return null
}
