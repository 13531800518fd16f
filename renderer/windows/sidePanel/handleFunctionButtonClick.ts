import { ask } from '../../shell/host'
import { withoutIdentity } from '../../shell/partnerSites'
import { type AiChatPanel, QUICK_ACTIONS, type QuickAction } from './AiChatPanel'

/** Asks about the page beside the panel; a typed question goes along with the summary. */
export async function handleFunctionButtonClick(panel: AiChatPanel, quickAction: QuickAction): Promise<void> {
  if (quickAction === 'web-mind-map') {
    return panel.handleSendBtnClick({ text: QUICK_ACTIONS[quickAction], quickAction })
  }
  const { draft } = panel
  const { url } = await ask('tab:current')
  const wish = draft.trim() && `，并根据网页分析的内容回答问题：${draft}`
  const text = `分析这个网页的主要内容：${withoutIdentity(url ?? '')}${wish}`
  return panel.handleSendBtnClick({ text, quickAction, draft })
}
