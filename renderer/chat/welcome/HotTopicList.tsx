/*
 * Fetches the home track's topics, turns them into examples and leaves loading and picking to
 * ExampleList.
 */
import { Section } from '../../shell/ui/page/Section'
import { getHomeTrackTitle } from '../composer/promptsApi'
import { ExampleList } from './ExampleList'
import type { ChangeInput } from './SpecialPane'
import { welcomeTexts } from './texts'

async function load() {
  const topics = (await getHomeTrackTitle()) ?? []
  // Title and content are joined without a space, so "A" and "#b" give the text "A#b"; a missing
  // one counts as empty.
  return topics.map(({ title = '', content = '' }) => ({ name: title, tag: content, text: title + content }))
}

/** What others write about now. */
export const HotTopicList = ({ changeInput }: { changeInput: ChangeInput }) => (
  <Section title={welcomeTexts.hotTopics}>
    <ExampleList label={welcomeTexts.hotTopics} load={load} changeInput={changeInput} />
  </Section>
)
