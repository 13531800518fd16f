/*
 * Keeps the settings section on screen and lets host pushes change it. Each change goes through
 * `open`, which puts the question about unsaved edits first, and a section is reported to the
 * statistics after it is shown.
 */
import { useCallback, useEffect, useRef, useState } from 'react'
import { onPush, tell } from '../shell/host'
import { reportDesktopPage } from '../shell/statistics'
import { currentNameOf, firstSection } from './sections'
import { leaveUnsaved } from './unsaved'

function nameMemory(memId: string): void {
  const address = new URL(window.location.href)
  address.searchParams.set('memId', memId)
  window.history.replaceState(window.history.state, '', address)
}

/** The section that is shown: that of the address at first, then whatever the user or another window opens. */
export function useSection(): [section: string, open: (id: string) => void] {
  const [section, setSection] = useState(firstSection)
  // `open` is made once and would keep seeing the first `section`; the ref gives it the current
  // one without subscribing anew.
  const shown = useRef(section)
  const open = useCallback((id: string): void => {
    if (id === shown.current) return
    leaveUnsaved(() => {
      shown.current = id
      setSection(id)
    })
  }, [])
  useEffect(() => {
    const ends = [
      onPush('settings:section', (id) => open(currentNameOf(id))),
      onPush('settings:downloads', () => open('data')),
      onPush('settings:memory', ({ memId }) => {
        // the list takes it from there
        if (memId) nameMemory(memId)
        open('individuation')
      }),
    ]
    // Sent after the subscriptions stand, so that a push in answer finds its listener.
    tell('settings:ready')
    return () => {
      for (const end of ends) end()
    }
  }, [open])
  useEffect(() => {
    if (section) reportDesktopPage(`desktop.settings.${section}`)
  }, [section])
  return [section, open]
}
