import type { ReactNode } from 'react'

/** Line icons of one weight on a grid of 20 × 20. */
const shapes = {
  chat: (
    <path d="M10 3.5c4 0 7 2.7 7 6.2s-3 6.2-7 6.2c-.9 0-1.8-.1-2.6-.4L4 16.8l.9-3.1a5.8 5.8 0 0 1-1.9-4c0-3.5 3-6.2 7-6.2Z" />
  ),
  work: (
    <path d="M4.5 6.5h11A1.5 1.5 0 0 1 17 8v6.5a1.5 1.5 0 0 1-1.5 1.5h-11A1.5 1.5 0 0 1 3 14.5V8a1.5 1.5 0 0 1 1.5-1.5ZM7.5 6.5V5A1.5 1.5 0 0 1 9 3.5h2A1.5 1.5 0 0 1 12.5 5v1.5M3 10.8h14M10 9.8v2" />
  ),
  skills: (
    <path d="M4.7 3.5h2.6a1.2 1.2 0 0 1 1.2 1.2v2.6a1.2 1.2 0 0 1-1.2 1.2H4.7a1.2 1.2 0 0 1-1.2-1.2V4.7a1.2 1.2 0 0 1 1.2-1.2ZM12.7 3.5h2.6a1.2 1.2 0 0 1 1.2 1.2v2.6a1.2 1.2 0 0 1-1.2 1.2h-2.6a1.2 1.2 0 0 1-1.2-1.2V4.7a1.2 1.2 0 0 1 1.2-1.2ZM4.7 11.5h2.6a1.2 1.2 0 0 1 1.2 1.2v2.6a1.2 1.2 0 0 1-1.2 1.2H4.7a1.2 1.2 0 0 1-1.2-1.2v-2.6a1.2 1.2 0 0 1 1.2-1.2ZM14 11.5v5M11.5 14h5" />
  ),
  file: (
    <path d="M6 3h5.5L15.5 7v8.5A1.5 1.5 0 0 1 14 17H6a1.5 1.5 0 0 1-1.5-1.5v-11A1.5 1.5 0 0 1 6 3ZM11.2 3.2v4h4" />
  ),
  picture: (
    <path d="M4.5 4h11A1.5 1.5 0 0 1 17 5.5v9a1.5 1.5 0 0 1-1.5 1.5h-11A1.5 1.5 0 0 1 3 14.5v-9A1.5 1.5 0 0 1 4.5 4ZM3.3 14l4-4 3 3 2.2-2.2 4.2 3.9M12.8 7.4h.1" />
  ),
  space: (
    <path d="M3 14.5v-9A1.5 1.5 0 0 1 4.5 4h2.9c.4 0 .8.2 1.1.5l1.2 1.4h5.8A1.5 1.5 0 0 1 17 7.4v7.1a1.5 1.5 0 0 1-1.5 1.5h-11A1.5 1.5 0 0 1 3 14.5Z" />
  ),
  connector: <path d="M7.5 3.5v3.5M12.5 3.5v3.5M5.5 7h9v2.5a4.5 4.5 0 0 1-9 0ZM10 14v3" />,
  history: <path d="M10 3a7 7 0 1 1 0 14 7 7 0 0 1 0-14ZM10 6.2V10l2.6 1.7" />,
  settings: (
    <>
      <path d="M8.3 4.6L8.7 2.5L11.3 2.5L11.7 4.6L12.7 5L14.4 3.8L16.2 5.6L15 7.3L15.4 8.3L17.5 8.7L17.5 11.3L15.4 11.7L15 12.7L16.2 14.4L14.4 16.2L12.7 15L11.7 15.4L11.3 17.5L8.7 17.5L8.3 15.4L7.3 15L5.6 16.2L3.8 14.4L5 12.7L4.6 11.7L2.5 11.3L2.5 8.7L4.6 8.3L5 7.3L3.8 5.6L5.6 3.8L7.3 5Z" />
      <circle cx="10" cy="10" r="2.4" />
    </>
  ),
  phone: (
    <path d="M7.5 2.5h5A1.5 1.5 0 0 1 14 4v12a1.5 1.5 0 0 1-1.5 1.5h-5A1.5 1.5 0 0 1 6 16V4a1.5 1.5 0 0 1 1.5-1.5ZM9 14.8h2" />
  ),
  sidebar: <path d="M5 4h10a2 2 0 0 1 2 2v8a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2V6a2 2 0 0 1 2-2ZM8 4v12" />,
  search: <path d="M9 3.5a5.5 5.5 0 1 1 0 11 5.5 5.5 0 0 1 0-11ZM13.1 13.1 17 17" />,
  user: <path d="M10 3.5a3.2 3.2 0 1 1 0 6.4 3.2 3.2 0 0 1 0-6.4ZM3.8 16.5c.6-2.7 3-4.1 6.2-4.1s5.6 1.4 6.2 4.1" />,
  appearance: (
    <>
      <path d="M10 3a7 7 0 1 1 0 14 7 7 0 0 1 0-14Z" />
      <path d="M10 3a7 7 0 0 1 0 14Z" fill="currentColor" />
    </>
  ),
  feedback: (
    <path d="M4.5 4h11A1.5 1.5 0 0 1 17 5.5v7a1.5 1.5 0 0 1-1.5 1.5H10l-3.5 3v-3h-2A1.5 1.5 0 0 1 3 12.5v-7A1.5 1.5 0 0 1 4.5 4ZM7 7.5h6M7 10.5h3.5" />
  ),
  about: <path d="M10 3a7 7 0 1 1 0 14 7 7 0 0 1 0-14ZM10 9.4v4M10 6.6v.1" />,
  signOut: <path d="M8.5 3.5H5A1.5 1.5 0 0 0 3.5 5v10A1.5 1.5 0 0 0 5 16.5h3.5M12.8 6.8 16 10l-3.2 3.2M16 10H8" />,
  download: <path d="M10 3.5v8.8M6.6 9l3.4 3.4L13.4 9M4 16.5h12" />,
  back: <path d="M16.2 10H4M8.8 5 3.8 10l5 5" />,
  forward: <path d="M3.8 10H16M11.2 5l5 5-5 5" />,
  reload: <path d="M16.2 10a6.2 6.2 0 1 1-1.9-4.5l1.9 1.8M16.2 3.4v3.9h-3.9" />,
  close: <path d="m5 5 10 10M15 5 5 15" />,
  sidePanel: <path d="M5 4h10a2 2 0 0 1 2 2v8a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2V6a2 2 0 0 1 2-2ZM12 4v12" />,
  fullWidth: <path d="M11.5 3.5h5v5M8.5 16.5h-5v-5M16.5 3.5l-5.2 5.2M3.5 16.5l5.2-5.2" />,
  leaveFullWidth: <path d="M16.2 8.7h-4.9V3.8M3.8 11.3h4.9v4.9M11.3 8.7l5.2-5.2M8.7 11.3l-5.2 5.2" />,
  chevron: <path d="m8 5 5 5-5 5" />,
  check: <path d="m4.5 10.5 3.6 3.6L15.5 6.5" />,
  plus: <path d="M10 4.5v11M4.5 10h11" />,
  up: <path d="M10 16V4.5M5 9.2l5-5 5 5" />,
  trash: <path d="M4 5.5h12M8 5.5V4h4v1.5M5.5 5.5l.7 11h7.6l.7-11M8.5 8.5v5M11.5 8.5v5" />,
  edit: <path d="M4 16l.8-3.4L13.3 4a1.4 1.4 0 0 1 2 0l.7.7a1.4 1.4 0 0 1 0 2L7.4 15.2Z" />,
  share: <path d="M11.5 4.5 16.5 9l-5 4.5V11c-4 0-6.2 1.3-8 4 .4-4.4 3-7.5 8-8Z" />,
  copy: (
    <path d="M8 7h7.5A1 1 0 0 1 16.5 8v7.5a1 1 0 0 1-1 1H8a1 1 0 0 1-1-1V8a1 1 0 0 1 1-1ZM4 13h-.5V4.5a1 1 0 0 1 1-1H13V4" />
  ),
  pause: <path d="M7.5 5v10M12.5 5v10" />,
  text: <path d="M4.5 6V4h11v2M10 4v12M7.5 16h5" />,
  solve: (
    <path d="M4.5 3.5h11A1.5 1.5 0 0 1 17 5v10a1.5 1.5 0 0 1-1.5 1.5h-11A1.5 1.5 0 0 1 3 15V5a1.5 1.5 0 0 1 1.5-1.5ZM6 7.5h3M7.5 6v3M11.5 7.5h3M6.4 11.9l2.2 2.2M8.6 11.9l-2.2 2.2M11.5 12.2h3M11.5 13.9h3" />
  ),
  translate: <path d="M3.5 5h8M7.5 3.5V5c0 3-1.5 5.5-4 7M5 8c1 2 3 3.3 5 4M9.5 16.5l3.5-8 3.5 8M10.7 14h4.6" />,
  mark: <path d="M5 15 15 5M12 5h3v3" />,
  keys: (
    <path d="M4.5 5h11A1.5 1.5 0 0 1 17 6.5v7a1.5 1.5 0 0 1-1.5 1.5h-11A1.5 1.5 0 0 1 3 13.5v-7A1.5 1.5 0 0 1 4.5 5ZM6 8.2h.1M8.7 8.2h.1M11.3 8.2h.1M14 8.2h.1M7 12h6" />
  ),
  memory: <path d="M5.5 3.5h9v13L10 13.3l-4.5 3.2Z" />,
  voice: <path d="M3.5 8.5v3M6.7 6v8M10 3.5v13M13.3 6v8M16.5 8.5v3" />,
  shield: <path d="M10 3l5.8 2v4.5c0 3.5-2.3 6-5.8 7.5-3.5-1.5-5.8-4-5.8-7.5V5Z" />,
  flame: <path d="M10 3c.5 3 4.5 4.5 4.5 8.5a4.5 4.5 0 0 1-9 0c0-1.8.8-3 1.8-4 .2 1.2.7 1.8 1.5 2C8.5 7 9 4.5 10 3Z" />,
  more: <path d="M5 10h.1M10 10h.1M15 10h.1" strokeWidth="2.2" />,
} satisfies Record<string, ReactNode>

/**
 * The names come from the table itself, so a new entry there is all that a new icon needs. This
 * works because `satisfies` checks the entries without widening their type: annotated as a
 * `Record<string, ReactNode>`, the table would have plain `string` for its keys, and a misspelt
 * name would compile and draw an empty `svg`. Renaming or removing an entry makes the type check
 * fail wherever the old name is still passed as an `IconName`.
 */
export type IconName = keyof typeof shapes

/** Decoration only: the button around it carries the name. */
export function Icon({ name, size = 20 }: { name: IconName; size?: number }) {
  // The stroke is measured in units of the grid and shrinks with the icon, so sizes below 18 get a
  // thicker one: at 16 it is 1.7 × 16 / 20 = 1.36 pixels instead of 1.2, at 12 it is 1.02 instead
  // of 0.9. Size 18 itself still takes 1.5, which makes 1.35. `currentColor` takes the text colour
  // of whatever surrounds the icon, so hover and disabled colours need only be set there. `flex:
  // none` keeps a long label in the same flex row from squeezing the icon.
  return (
    <svg
      width={size}
      height={size}
      viewBox="0 0 20 20"
      fill="none"
      stroke="currentColor"
      strokeWidth={size < 18 ? 1.7 : 1.5}
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
      focusable="false"
      style={{ flex: 'none' }}
    >
      {shapes[name]}
    </svg>
  )
}
