import { DizuvudezSkeleton } from './DizuvudezSkeleton'

export default function WorkbenchDeskPage() {
  return <DizuvudezSkeleton />
}
