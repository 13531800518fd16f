/*
 * Draws a report's outline as nested lists of buttons, from the root down. A click puts the
 * heading id of the chapter into the shared atom activeH, and the same atom decides which button
 * is marked as the current one.
 */
import { useAtom } from 'jotai'
import { useEffect } from 'react'
import { activeH, type ChapterNode } from '../../../markdown'
import { closeBeside, useBeside } from '../../../preview'
import { PanelHeader } from '../../../shell/ui/floating/PanelHeader'
import css from './report.module.css'

/**
 * Counted from the root, which is level 1: its chapters are level 2, theirs level 3, and anything
 * below isn't drawn.
 */
const DEEPEST = 3

/** The outline of a report. Each title leads to its chapter. */
export function ResearchFrameworkPanel({ outline }: { outline: ChapterNode }) {
  const [active, setActive] = useAtom(activeH)
  // The atom outlives the panel, so the choice is cleared when the panel goes.
  useEffect(() => () => setActive(''), [setActive])

  const handleChoice = (headingId: string): void => {
    setActive('') // the same chapter is found again after the reader has scrolled on
    setActive(headingId)
    // Read at the moment of the click; the panel needn't redraw when this changes.
    if (useBeside.getState().covers) closeBeside()
  }
  const draw = ({ id, title, headingId, subChapters }: ChapterNode, level: number) => (
    <li key={id}>
      <button
        type="button"
        data-level={level}
        aria-current={(active !== '' && active === headingId) || undefined}
        onClick={() => handleChoice(headingId)}
      >
        {title}
      </button>
      {level < DEEPEST && subChapters?.length > 0 && <ul>{subChapters.map((chapter) => draw(chapter, level + 1))}</ul>}
    </li>
  )
  return (
    <div className={css.panel}>
      <PanelHeader title="研究框架" onClose={closeBeside} />
      <nav aria-label="研究框架" className={css.outline}>
        <ul>{draw(outline, 1)}</ul>
      </nav>
    </div>
  )
}
