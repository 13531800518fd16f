/*
 * Draws the text of a shape or table cell as paragraphs made of runs. The outer box fills its
 * parent and places the paragraphs by anchor, direction and columns; a paragraph sets indents,
 * spacing and its bullet, and a run its letters, a link or a formula. Words reach React as
 * strings, while formulas come as finished nodes that are put in by hand.
 */
import type { CSSProperties } from 'react'
import { openLink } from '../../../shell/openLink'
import { buildFormula } from '../office/formula'
import type { Paragraph, SlideText, TextRun } from './readText'

/**
 * Lines that don't wrap may be wider than the box, and textAlign can't centre what overflows. So
 * the paragraph itself is aligned, and stands out on both sides.
 */
const SIDES = { left: 'start', center: 'center', right: 'end', justify: 'stretch' } as const

export function SlideTextView({ text }: { text: SlideText }) {
  // Several columns need display block, since a flex container ignores them; the anchor then no
  // longer moves the paragraphs.
  const { paragraphs, anchor, insets, wraps, isUpright, isSideways, turn, columns } = text
  return (
    <div
      style={{
        display: 'flex',
        flexDirection: 'column',
        justifyContent: anchor,
        boxSizing: 'border-box',
        width: '100%',
        height: '100%',
        padding: insets.map((inset) => `${inset}px`).join(' '),
        transform: turn ? `rotate(${turn}deg)` : undefined,
        ...(isUpright && { writingMode: 'vertical-rl', textOrientation: isSideways ? 'sideways' : undefined }),
        ...(columns > 1 && { display: 'block', columns, columnFill: 'auto' }),
      }}
    >
      {paragraphs.map((paragraph, index) => (
        <ParagraphView key={index} paragraph={paragraph} wraps={wraps} isFirst={index === 0} />
      ))}
    </div>
  )
}

interface ParagraphViewProps {
  paragraph: Paragraph
  wraps: boolean
  isFirst: boolean
}

function ParagraphView({ paragraph, wraps, isFirst }: ParagraphViewProps) {
  const { runs, align = 'left', isSpread, tabs, margin, indent, bullet, lineHeight, before, after, size } = paragraph
  const style: CSSProperties = {
    margin: 0,
    paddingInlineStart: margin,
    paddingBlock: `${isFirst ? 0 : before}px ${after}px`,
    textIndent: indent,
    textAlign: align,
    textAlignLast: isSpread ? 'justify' : undefined,
    tabSize: `${tabs}px`,
    lineHeight,
    // an empty line is as high as its letters would be
    fontSize: runs[0]?.size ?? size,
    whiteSpace: wraps ? 'pre-wrap' : 'pre',
    overflowWrap: 'anywhere',
    alignSelf: wraps ? undefined : SIDES[align],
  }
  // With a margin of 36 and an indent of -36 the first line starts at 0, and the tab after a short
  // bullet ends at 36, where the other lines begin. The span sets textIndent to 0, as it would
  // inherit the indent and shift its own text. A paragraph without runs gets a space of no width,
  // or it would have no line to give it height.
  return (
    <p style={style}>
      {bullet && (
        <span
          style={{
            display: 'inline-block',
            tabSize: `${-indent}px`,
            whiteSpace: 'pre',
            textIndent: 0,
            color: bullet.color,
            fontSize: bullet.size,
            textAlign: 'start',
          }}
        >
          {bullet.text}
          {indent < 0 ? '\t' : ' '}
        </span>
      )}
      {runs.map((run, index) => (
        <Run key={index} run={run} />
      ))}
      {runs.length === 0 && '\u200b'}
    </p>
  )
}

function Run({ run }: { run: TextRun }) {
  const { formula } = run
  const { text, size, color, font, isBold, isItalic, decoration, shift, spacing, highlight, isInCapitals, link } = run
  // Only the sign of shift matters here: raised or lowered letters shrink to 0.66, so 24 pixels
  // become 15.84.
  const style: CSSProperties = {
    color,
    fontSize: shift ? size * 0.66 : size,
    fontFamily: font,
    fontWeight: isBold ? 700 : undefined,
    fontStyle: isItalic ? 'italic' : undefined,
    textDecoration: decoration,
    letterSpacing: spacing,
    background: highlight,
    textTransform: isInCapitals ? 'uppercase' : undefined,
    verticalAlign: shift > 0 ? 'super' : shift < 0 ? 'sub' : undefined,
  }
  // The ref is a new function at each render, so React calls it again; replacing the children
  // keeps the formula from standing there twice.
  if (formula)
    return (
      <span
        ref={(place) => place?.replaceChildren(buildFormula(formula.content, formula.isAlone))}
        style={{ color, fontSize: size }}
      />
    )
  if (!link) return <span style={style}>{text}</span>
  return (
    <a
      href={link}
      style={style}
      onClick={(event) => {
        // Without this the window itself would go to the address.
        event.preventDefault()
        openLink(link)
      }}
    >
      {text}
    </a>
  )
}
