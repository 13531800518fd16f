import { useState } from 'react'
import { openDraft } from '../../conversation'
import { Row, RowList } from '../../shell/ui/rows/Row'
import { pickRandomCases } from '../../shell/utilities'
import { STARTER_QUESTIONS } from './starterQuestions'
import { useIsDue, useIsGeneral } from './useIsGeneral'
import css from './welcome.module.css'

/** Questions to begin with; a click puts one into the composer. */
export function Suggestions({ hidden }: { hidden: boolean }) {
  const isGeneral = useIsGeneral()
  const isDue = useIsDue()
  const [questions] = useState(() => pickRandomCases(STARTER_QUESTIONS))
  return (
    <section aria-label="对话推荐问题" hidden={hidden || !isGeneral || !isDue} className={css.suggestions}>
      <RowList>
        {questions.map(({ zh }) => (
          <Row key={zh} title={zh} onOpen={() => openDraft().setText(zh)} />
        ))}
      </RowList>
    </section>
  )
}
