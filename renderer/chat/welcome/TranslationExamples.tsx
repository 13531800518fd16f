/*
 * Shows up to five translation examples; the list is cut first, then splitTag moves the "#" part
 * of each name into its tag.
 */
import { ExampleList } from './ExampleList'
import { loadChildren, splitTag } from './homeExamples'
import type { ChangeInput } from './SpecialPane'

const MOST = 5

export const TranslationExamples = ({ changeInput }: { changeInput: ChangeInput }) => (
  <ExampleList
    label="翻译示例"
    load={async () => (await loadChildren('homeTextTranslation')).slice(0, MOST).map(splitTag)}
    changeInput={changeInput}
  />
)
