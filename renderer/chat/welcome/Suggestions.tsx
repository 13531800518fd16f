/*
 * Offers random starter questions, and a click writes the picked one into the open draft without
 * sending it. The section is hidden by attribute rather than removed, so its questions survive
 * while it is out of sight.
 */
import { useState } from 'react'
import { openDraft } from '../../conversation'
import { pickRandomCases } from '../../shell/utilities'
import { QuestionList } from '../widgets/QuestionList'
import { STARTER_QUESTIONS } from './starterQuestions'
import { useIsDue, useIsGeneral } from './useIsGeneral'
import css from './welcome.module.css'

/** Questions to begin with; a click puts one into the composer. */
export function Suggestions({ hidden }: { hidden: boolean }) {
  const isGeneral = useIsGeneral()
  const isDue = useIsDue()
  // Drawn in the initializer, once per mount: a new draw on each render would swap the questions
  // under the user's pointer.
  const [questions] = useState(() => pickRandomCases(STARTER_QUESTIONS))
  return (
    <section aria-label="对话推荐问题" hidden={hidden || !isGeneral || !isDue} className={css.suggestions}>
      <QuestionList
        questions={questions.map(({ zh }) => ({ text: zh }))}
        onPick={(index) => openDraft().setText(questions[index]!.zh)}
      />
    </section>
  )
}
