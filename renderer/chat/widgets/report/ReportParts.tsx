import { lazy, Suspense } from 'react'
import type { AnswerPartProps } from '../../../answers'

const ReportTools = lazy(async () => ({ default: (await import('./ReportTools')).ReportTools }))

/** Under a finished report: what it draws on, its outline, and its other forms. */
export const ReportParts = ({ answer, running = false, session }: AnswerPartProps) =>
  answer.protocolType === 1 &&
  !running && (
    <Suspense>
      <ReportTools answer={answer} session={session} />
    </Suspense>
  )
