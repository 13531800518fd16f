/*
 * Loads the report view when a report is first drawn, and shows nothing in its place until then.
 */
import { lazy, Suspense } from 'react'
import type { AnswerPartProps } from '../timeline/answerPlaces'

/**
 * `lazy` expects a default export, so the named one is passed on as such.
 */
const DeepReportProcessView = lazy(async () => ({
  default: (await import('./DeepReportProcessView')).DeepReportProcessView,
}))

/** An answer that is a research report. */
export const Report = (props: AnswerPartProps) => (
  <Suspense>
    <DeepReportProcessView {...props} />
  </Suspense>
)
