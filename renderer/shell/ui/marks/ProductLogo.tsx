/** The product's mark: an open ring with a spark in its gap. It follows the colours of the theme. */
export function ProductLogo({ width = 34, height = 40 }: { width?: number; height?: number }) {
  return (
    <svg width={width} height={height} viewBox="0 0 34 40" fill="none" aria-hidden="true" focusable="false">
      <path
        d="M20.6 9.1A13.2 14.2 0 1 0 29.6 19.6"
        stroke="var(--ui-primary, #242424)"
        strokeWidth="5.6"
        strokeLinecap="round"
      />
      <path
        d="M28.4 2.6c.5 3.9 1.7 5.1 5.1 5.7-3.4.6-4.6 1.8-5.1 5.7-.5-3.9-1.7-5.1-5.1-5.7 3.4-.6 4.6-1.8 5.1-5.7Z"
        fill="var(--ui-accent, #615fff)"
      />
    </svg>
  )
}
