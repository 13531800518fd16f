/*
 * Offers the two problem modes as chips bound to solvePromblemModeAtom, whose setter stores the
 * choice for the open conversation and the next new one.
 */
import { useAtom } from 'jotai'
import { Chips } from '../../../shell/ui/page/Chips'
import { solvePromblemModeAtom } from './serviceType'

const options = [
  { value: 'answer_question', label: '解题' },
  { value: 'mark_homework', label: '批改' },
] as const

/** What is wanted for a problem. */
export function AnswerMode() {
  const [mode, setMode] = useAtom(solvePromblemModeAtom)
  return <Chips label="答题方式" options={options} value={mode} onChange={setMode} />
}
