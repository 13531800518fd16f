/*
 * Loads examples and lists them by name; picking one puts its longer text into the composer.
 */
import { LoadingRows } from '../../shell/ui/page/LoadingRows'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import { useLoaded } from '../../shell/useLoaded'
import { QuestionList } from '../widgets/QuestionList'
import type { ChangeInput } from './SpecialPane'

export interface Example {
  name: string
  tag?: string
  /** What a click puts into the composer. */
  text: string
}

interface ExampleListProps {
  label: string
  load: () => Promise<Example[]>
  changeInput: ChangeInput
}

export function ExampleList({ label, load, changeInput }: ExampleListProps) {
  // Failure is checked before the missing value, or a failed load could look like one still
  // running. An empty array passes both checks and gives a list without questions.
  const { value: examples, isFailed, retry } = useLoaded(load)
  if (isFailed) return <ExamplesFailed onRetry={retry} />
  if (!examples) return <LoadingRows />
  // The questions keep the order of the examples, so the picked index fits both.
  return (
    <QuestionList
      label={label}
      questions={examples.map(({ name, tag }) => ({ text: name, tag }))}
      onPick={(index) => changeInput(examples[index]!.text)}
    />
  )
}

export const ExamplesFailed = ({ onRetry }: { onRetry: () => void }) => (
  <StateNotice kind="failed" title="没能加载示例" action={{ label: '重试', onClick: onRetry }} />
)
