import { useEffect, useEffectEvent, type ReactNode } from 'react'
import { takeEscape } from './takeEscape'
import css from './SmallWindow.module.css'

interface SmallWindowProps {
  label: string
  header?: ReactNode
  children: ReactNode
  /** Escape, too. */
  onClose: () => void
}

/** The frame of a window that floats over the desktop, with the room for its shadow around it. */
export function SmallWindow({ label, header, children, onClose }: SmallWindowProps) {
  const handleKey = useEffectEvent((event: KeyboardEvent) => {
    if (takeEscape(event)) onClose()
  })
  useEffect(() => {
    const listener = (event: KeyboardEvent): void => handleKey(event)
    document.addEventListener('keydown', listener)
    return () => document.removeEventListener('keydown', listener)
  }, [])
  return (
    <div className={css.room}>
      <main className={css.window} aria-label={label}>
        <h1 className="visually-hidden">{label}</h1>
        {header}
        {children}
      </main>
    </div>
  )
}
