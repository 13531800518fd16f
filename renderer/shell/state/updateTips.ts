/** Red dots that point to something new until the user has seen it. */
import { create } from 'zustand'
import { persist } from 'zustand/middleware'

/** A tip's text is the time of its last change in milliseconds, a comma, and "1" while the dot shows, else "0". */
const SHOWN = '0,1'

export const useWebAppUpdateTipStore = create<Record<string, string>>()(
  persist<Record<string, string>>(() => ({ sidebar_other_operation_botCenter: SHOWN, botCategory25: SHOWN }), {
    name: 'webAppUpdateTip',
  }),
)

export function haveSeenUpdate(key: string): void {
  useWebAppUpdateTipStore.setState({ [key]: `${Date.now()},0` })
}

/** Shows the dots again that were last changed before `time`, when something new has come. */
export function resetUpdateTip(keys: string[], time: number): void {
  useWebAppUpdateTipStore.setState((tips) => {
    const outdated = keys.filter((key) => Number.parseInt(tips[key] ?? '0') < time)
    return Object.fromEntries(outdated.map((key) => [key, SHOWN]))
  })
}
