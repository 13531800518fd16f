/** Branded writing: what is chosen for the text, or found by the service to fit it. */
import { getDefaultStore } from 'jotai'
import type { Question } from '../../conversation'
import { currentChatId } from '../../conversationList'
import { failureText } from '../../shell/api'
import { popups } from '../../shell/popups'
import { fieldStore } from '../../shell/state/fieldStore'
import { bindMelvar, getCategoryByContent } from './promptsApi'
import { tellRefusal } from './refusals'
import { composerTexts } from './texts'

/** The choices are being matched to the text in the composer. */
export const useGenerateConfigStore = fieldStore('generateConfig', false)
const useActiveTabStore = fieldStore('itemActiveKey', 'common' as 'common' | 'xhs' | 'longText')
const useCategoryStore = fieldStore('category', '')
const useStyleStore = fieldStore('style', '')
const useWordLimitStore = fieldStore('wordLimit', '' as number | '')

const USUAL_WORDS = 800

export const gatherWriting = (): Question['writing'] => ({
  kind: useActiveTabStore.getState().itemActiveKey,
  category: useCategoryStore.getState().category,
  categoryCode: useCategoryStore.getState().category,
  style: useStyleStore.getState().style,
  expectWordType: String(useWordLimitStore.getState().wordLimit),
})

function isComplete(): boolean {
  const { kind, category, style, expectWordType } = gatherWriting() ?? {}
  return Boolean(category && expectWordType && (style || kind !== 'common'))
}

/** False: the choices were missing and have been matched; the user sends again. */
export async function prepareWriting(text: string): Promise<boolean> {
  if (!text.trim()) return true
  if (!isComplete()) {
    await matchWritingConfig(text)
    return false
  }
  bindMelvar(getDefaultStore().get(currentChatId)).catch((error: unknown) => {
    const reason = failureText(error, '抱歉,当前聊天窗口异常，请刷新再试。')
    if (reason) void popups.message.warning(reason)
  })
  return true
}

async function matchWritingConfig(text: string): Promise<void> {
  const { setGenerateConfig } = useGenerateConfigStore.getState()
  tellRefusal('matchingWriting')
  setGenerateConfig(true)
  try {
    const found = await getCategoryByContent(text)
    if (!found) throw new Error('Nothing fits the text')
    const { category } = found[useActiveTabStore.getState().itemActiveKey]
    useCategoryStore.getState().setCategory(category)
    useStyleStore.getState().setStyle(found.common.style)
    useWordLimitStore.getState().setWordLimit(USUAL_WORDS)
  } catch (error) {
    console.warn('No choices were matched', error)
    void popups.message.warning(composerTexts.selectContent)
  } finally {
    setGenerateConfig(false)
  }
}
