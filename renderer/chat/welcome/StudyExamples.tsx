/*
 * Shows the solved-question examples that loadChildren finds under their key; the key goes to the
 * service exactly as spelled here.
 */
import { ExampleList } from './ExampleList'
import { loadChildren } from './homeExamples'
import type { ChangeInput } from './SpecialPane'

export const StudyExamples = ({ changeInput }: { changeInput: ChangeInput }) => (
  <ExampleList label="解题示例" load={() => loadChildren('homeQuestionSolvingandQA')} changeInput={changeInput} />
)
