import type { ReactNode } from 'react'
import { create } from 'zustand'
import { closeAllPreviews } from './controller'

interface Beside {
  /** `key` tells panels of one name apart. */
  panel: { name: string; key: string; element: ReactNode } | null
  /** The window is too narrow for both: the panel lies over the conversation. */
  covers: boolean
}

/** One thing at a time lies beside a conversation: files, the details of a tool, or this. */
export const useBeside = create<Beside>()(() => ({ panel: null, covers: false }))

export function showBeside(panel: NonNullable<Beside['panel']>): void {
  closeAllPreviews()
  useBeside.setState({ panel })
}

export const closeBeside = (): void => useBeside.setState({ panel: null })
