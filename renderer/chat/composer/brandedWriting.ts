/** Branded writing: what is chosen for the text, or found by the service to fit it. */
import type { ChatDraft, WritingFacts } from '../../conversation'
import { stayHere } from '../../conversationList'
import { failureText } from '../../shell/api'
import { popups } from '../../shell/popups'
import { fieldStore } from '../../shell/state/fieldStore'
import { bindMelvar, getCategoryByContent } from './promptsApi'
import { composerTexts } from './texts'

/** The choices are being matched to the text in the composer. */
export const useGenerateConfigStore = fieldStore('generateConfig', false)
/**
 * Matching yields only a category and a style, so this fills expectWordType; without it isComplete
 * would fail again and the next send would match once more.
 */
const USUAL_WORDS = '800'

/**
 * Absent choices count as kind "common" with nothing chosen, so they are incomplete. Only "common"
 * needs a style: another kind passes with a category and expectWordType.
 */
const isComplete = ({ kind, category, style, expectWordType }: WritingFacts = { kind: 'common' }): boolean =>
  Boolean(category && expectWordType && (style || kind !== 'common'))

/** False: the choices were missing and have been matched; the user sends again. */
export async function prepareWriting(draft: ChatDraft): Promise<boolean> {
  const { text, additions } = draft.now
  if (!text.trim()) return true
  // False is returned even when nothing could be matched, so the question never goes in the same
  // send as the matching.
  if (!isComplete(additions.writing)) {
    await matchWritingConfig(draft)
    return false
  }
  try {
    const chatId = await draft.files.findConversation(stayHere())
    // Set before the binding is awaited: even if bindMelvar fails, leaveCapability will start a
    // new conversation rather than go on in this one.
    draft.isSetToService = true
    await bindMelvar(chatId)
  } catch (error) {
    // A failure here is at most reported; the result is still true, so it doesn't hold the
    // question back.
    const reason = failureText(error, '抱歉,当前聊天窗口异常，请刷新再试。')
    if (reason) void popups.message.warning(reason)
  }
  return true
}

async function matchWritingConfig(draft: ChatDraft): Promise<void> {
  const { text, additions } = draft.now
  const { kind } = additions.writing ?? { kind: 'common' }
  const { setGenerateConfig } = useGenerateConfigStore.getState()
  void popups.message.warning(composerTexts.matchingWriting)
  setGenerateConfig(true)
  try {
    const found = await getCategoryByContent(text)
    if (!found) throw new Error('Nothing fits the text')
    // A kind that the answer lacks falls back to "common", while the style is taken from "common"
    // for whatever kind was asked.
    const { category } = found[kind in found ? (kind as keyof typeof found) : 'common']
    const writing = { kind, category, categoryCode: category, style: found.common.style, expectWordType: USUAL_WORDS }
    draft.add({ writing })
  } catch (error) {
    console.warn('No choices were matched', error)
    void popups.message.warning(composerTexts.selectContent)
  } finally {
    setGenerateConfig(false)
  }
}
