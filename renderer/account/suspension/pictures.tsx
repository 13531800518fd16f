/** Decoration of the suspension page, in the colours of the theme. */

/** An account at rest. */
export function Circle() {
  return (
    <svg width="72" height="72" viewBox="0 0 72 72" fill="none" aria-hidden="true" focusable="false">
      <circle cx="36" cy="36" r="36" fill="var(--ui-surface-muted)" />
      <circle cx="36" cy="36" r="27" fill="var(--ui-surface)" stroke="var(--ui-border)" />
      <path
        d="M36 22.5a6.5 6.5 0 1 1 0 13 6.5 6.5 0 0 1 0-13ZM24.5 49c1.2-6 5.7-9 11.5-9s10.3 3 11.5 9"
        stroke="var(--ui-muted)"
        strokeWidth="2.4"
        strokeLinecap="round"
      />
      <circle cx="54" cy="53" r="10" fill="var(--ui-warning)" stroke="var(--ui-background)" strokeWidth="3" />
      <path d="M51.5 50v6M56.5 50v6" stroke="var(--ui-background)" strokeWidth="2" strokeLinecap="round" />
    </svg>
  )
}

/** Leads the eye to the title from its left, or from its right. */
export function Arrow({ isBackward = false }: { isBackward?: boolean }) {
  return (
    <svg
      width="44"
      height="12"
      viewBox="0 0 44 12"
      fill="none"
      stroke="var(--ui-border-strong)"
      strokeLinecap="round"
      strokeLinejoin="round"
      transform={isBackward ? 'scale(-1 1)' : undefined}
      aria-hidden="true"
      focusable="false"
    >
      <path d="M1 6h41M37.5 1.5 42 6l-4.5 4.5" strokeWidth="1.5" />
    </svg>
  )
}
