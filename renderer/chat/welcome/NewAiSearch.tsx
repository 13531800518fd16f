/*
 * Lists research questions by mapping the service's reports to examples, with the title as the
 * name, and passes them to ExampleList.
 */
import { ExampleList } from './ExampleList'
import type { ChangeInput } from './SpecialPane'
import { getDeepReport } from './welcomeApi'

/**
 * No answer counts as an empty list, so the mapping below has something to work on.
 */
const load = async () => (await getDeepReport()) ?? []

/** Questions that are worth research. */
export const NewAiSearch = ({ changeInput }: { changeInput: ChangeInput }) => (
  <ExampleList
    label="研究示例"
    load={async () => (await load()).map(({ title, tag, text }) => ({ name: title, tag, text }))}
    changeInput={changeInput}
  />
)
