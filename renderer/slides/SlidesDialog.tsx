/*
 * Shows the slide-making dialog while reportForSlidesAtom holds a report; its code is imported on
 * demand behind Suspense, and closing sets the atom to null, which takes the dialog away again.
 */
import { useAtom } from 'jotai'
import { Suspense } from 'react'
import { fetched } from '../shell/fetched'
import { useFocusReturn } from '../shell/ui/floating/useFocusReturn'
import { reportForSlidesAtom } from './state'

const { Fetched } = fetched(async () => (await import('./DeepPptCreateModal')).DeepPptCreateModal)

/** Over the desk while slides are made of a report. */
export function SlidesDialog() {
  const [report, setReport] = useAtom(reportForSlidesAtom)
  useFocusReturn(report !== null)
  return (
    report && (
      <Suspense>
        <Fetched report={report} onClose={() => setReport(null)} />
      </Suspense>
    )
  )
}
