/*
 * Keeps one small SVG scene for each kind of result and puts the chosen one into a common frame.
 * The scenes are React elements made once when the module loads, so all renders share them and no
 * scene holds state. Shapes and places are numbers in the markup, while class names and the
 * `--lean` property leave the rest to the style sheet. Sheets may reach past the frame: the paper
 * of `text` ends at y = 6 + 116 = 122, but the view box is 104 high.
 */
import type { CSSProperties, ReactNode } from 'react'
import css from './KindDrawing.module.css'

/**
 * These names are the keys of `drawings`. Its `Record` type makes a new name here a type error
 * until it has a scene too.
 */
export type DrawnKind = 'text' | 'sheet' | 'slides' | 'picture' | 'page'

/**
 * Hands an angle to the style sheet as a custom property: `lean(-5)` gives `--lean: -5deg`. The
 * unit is part of the value, so the style sheet can use it directly as an angle. The cast is
 * needed because `CSSProperties` doesn't know custom properties.
 */
const lean = (degrees: number) => ({ '--lean': `${degrees}deg` }) as CSSProperties

/**
 * Two classes in one string. It stands above `drawings`, which reads it while the module loads.
 */
const wide = `${css.ink} ${css.wide}`
/**
 * For the columns of the `sheet` scene. They share a base line at y = 106, so a change of `y`
 * needs the opposite change of `height`: 66 + 40, 58 + 48, 62 + 44 and 48 + 58.
 */
const bar = `${css.tall}`

/** In the colours of the files' icons. */
const drawings: Readonly<Record<DrawnKind, ReactNode>> = {
  text: (
    <g className={css.sheet} style={lean(-5)}>
      <rect className={css.paper} x="22" y="6" width="84" height="116" rx="6" />
      <path d="M34 22h32" stroke="#2f6fed" strokeWidth="5" strokeLinecap="round" />
      <path className={css.ink} d="M34 37h60M34 47h60" />
      <path className={wide} d="M34 57h60" />
      <path className={wide} d="M34 67h44" />
      <rect x="34" y="78" width="60" height="40" rx="3" fill="#2f6fed" fillOpacity=".14" />
    </g>
  ),
  sheet: (
    <g className={css.sheet} style={lean(3)}>
      <rect className={css.paper} x="6" y="16" width="108" height="106" rx="6" />
      <path className={css.ink} d="M17 28h22M53 28h14M81 28h14" />
      <path d="M6 38h108" stroke="var(--ui-border)" />
      <g fill="#1d9a5b">
        <rect className={bar} x="18" y="66" width="14" height="40" rx="2" fillOpacity=".35" />
        <rect className={bar} x="41" y="58" width="14" height="48" rx="2" fillOpacity=".35" />
        <rect className={bar} x="64" y="62" width="14" height="44" rx="2" fillOpacity=".35" />
        <rect className={bar} x="87" y="48" width="14" height="58" rx="2" />
      </g>
    </g>
  ),
  slides: (
    <>
      <g className={css.sheet} style={lean(7)}>
        <rect className={css.paper} x="12" y="16" width="104" height="74" rx="6" />
      </g>
      <g className={css.sheet} style={lean(-3)}>
        <rect className={css.paper} x="8" y="26" width="106" height="76" rx="6" />
        <path d="M20 41h34" stroke="#e0622f" strokeWidth="5" strokeLinecap="round" />
        <path className={css.ink} d="M20 56h32" />
        <path className={wide} d="M20 66h28" />
        <path className={wide} d="M20 76h32" />
        <circle cx="86" cy="62" r="17" fill="#e0622f" fillOpacity=".2" />
        <path d="M86 62V45a17 17 0 0 1 14.7 25.5Z" fill="#e0622f" />
      </g>
    </>
  ),
  picture: (
    <>
      <g className={css.sheet} style={lean(8)}>
        <rect className={css.paper} x="26" y="12" width="82" height="100" rx="6" />
      </g>
      <g className={css.sheet} style={lean(-4)}>
        <rect className={css.paper} x="18" y="18" width="86" height="104" rx="6" />
        <rect x="25" y="25" width="72" height="78" rx="3" fill="#8a5cf6" fillOpacity=".16" />
        <circle className={css.rising} cx="77" cy="45" r="9" fill="#8a5cf6" />
        <path d="M25 92l21-27 15 18 10-11 26 28v3H25Z" fill="#8a5cf6" fillOpacity=".45" />
      </g>
    </>
  ),
  page: (
    <g className={css.sheet} style={lean(-3)}>
      <rect className={css.paper} x="4" y="18" width="112" height="102" rx="8" />
      <path className={css.ink} d="M16 29h.1M24 29h.1M32 29h.1" />
      <path d="M4 39h112" stroke="var(--ui-border)" />
      <circle cx="60" cy="76" r="24" stroke="#e0622f" strokeOpacity=".2" strokeWidth="6" />
      <path className={css.round} d="M60 52a24 24 0 1 1-24 24" stroke="#e0622f" strokeWidth="6" strokeLinecap="round" />
      <path className={css.ink} d="M60 66v10l7 5" />
    </g>
  ),
}

/** What one will get: it straightens up and is finished when it is wanted. */
export const KindDrawing = ({ kind }: { kind: DrawnKind }) => (
  <svg className={css.drawing} viewBox="0 0 120 104" fill="none">
    {drawings[kind]}
  </svg>
)
