/*
 * Adds workflow options and a list of namesakes under a finished answer, each if the answer has
 * data for it. Their code is loaded when first needed.
 */
import { lazy, Suspense } from 'react'
import type { AnswerPartProps } from '../../../answers'

/**
 * React.lazy expects a default export, but the module exports by name, so the import is wrapped.
 */
const WorkflowOptions = lazy(async () => ({ default: (await import('./WorkflowOptions')).WorkflowOptions }))
const PoliticianInfoList = lazy(async () => ({ default: (await import('./PoliticianInfoList')).PoliticianInfoList }))

/** What agents offer under their answers. */
export const CompanionParts = ({ answer, running = false, session }: AnswerPartProps) =>
  !running && (
    <Suspense>
      {Boolean(answer.workflowEventData) && <WorkflowOptions answer={answer} session={session} />}
      {Boolean(answer.otherPersons) && <PoliticianInfoList answer={answer} session={session} />}
    </Suspense>
  )
