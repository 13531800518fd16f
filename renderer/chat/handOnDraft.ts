import { getDefaultStore } from 'jotai'
import { bringDraft, enabledPluginIds, openDraft } from '../conversation'
import { CHATFILE_PLUGINID } from '../markdown'
import type { ChatPage } from './ChatPage'

/** The conversation takes no more questions: what stands in its composer is asked in a new one. */
export function handOnDraft(page: ChatPage, text: string): void {
  const draft = openDraft()
  // the document that the other one talks about stays where it is
  const plugins = getDefaultStore()
    .get(enabledPluginIds)
    .split(',')
    .filter((id) => id && id !== CHATFILE_PLUGINID)
  page.desk.createNewDialog(text, async (next) => {
    bringDraft(draft)
    const { additions } = openDraft().now
    if (plugins.length > 0 && !additions.plugins) openDraft().add({ plugins: { selected: plugins } })
    await next.sendDraft()
  })
}
