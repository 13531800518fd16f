import type { HotTopic } from '../../../shared/service/plugins'
import { getStrandTitlesPage } from '../pluginsApi'

/** Each look shows other topics, also in the next dialog. */
let next = 1

/** The next page; after the last one the first comes again. */
export async function loadHotTopics(): Promise<HotTopic[]> {
  const page = next
  const { records = [], pages = 1 } = (await getStrandTitlesPage(page)) ?? {}
  next = page < pages ? page + 1 : 1
  return records
}
