import { useEffect, useState } from 'react'
import { onPush, tell } from '../shell/host'
import { reportDesktopPage } from '../shell/statistics'
import { currentNameOf, firstSection } from './sections'

function nameMemory(memId: string): void {
  const address = new URL(window.location.href)
  address.searchParams.set('memId', memId)
  window.history.replaceState(window.history.state, '', address)
}

/** The section that is shown: that of the address at first, then whatever the user or another window opens. */
export function useSection(): [section: string, open: (id: string) => void] {
  const [section, setSection] = useState(firstSection)
  useEffect(() => {
    const ends = [
      onPush('settings:section', (id) => setSection(currentNameOf(id))),
      onPush('settings:downloads', () => setSection('data')),
      onPush('settings:memory', ({ memId }) => {
        // the list takes it from there
        if (memId) nameMemory(memId)
        setSection('individuation')
      }),
    ]
    tell('settings:ready')
    return () => {
      for (const end of ends) end()
    }
  }, [])
  useEffect(() => {
    if (section) reportDesktopPage(`desktop.settings.${section}`)
  }, [section])
  return [section, setSection]
}
