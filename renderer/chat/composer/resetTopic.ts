/*
 * Answers the page's event for a new topic. With an AI character the user is asked first, and
 * confirming only calls drawHistoryLine; otherwise the topic begins at once and the draft is
 * emptied of its attachments.
 */
import { getDefaultStore } from 'jotai'
import { useEffect, useEffectEvent } from 'react'
import { firstText, openDraft } from '../../conversation'
import { clearParameter } from '../../agents'
import { currentBotId, useAiCharacterStore, useBotStore } from '../../conversationList'
import { eventBus } from '../../shell/eventBus'
import { popups } from '../../shell/popups'
import { chatTypeAtom } from '../../uploads'
import { clearRecommendQlist } from '../widgets/goingOn/recommendQuestions'
import type { AskWindowProps } from './props'

/** Other parts of the page may ask for it. */
export function useTopicReset(chat: AskWindowProps): void {
  // The effect subscribes once, yet this reads the chat props of the latest render.
  const reset = useEffectEvent(() => void resetTopic(chat))
  useEffect(() => eventBus.on('triggerNewDialog', () => reset()), [])
}

/** Begins a new topic in the conversation, with an empty composer but for the text. */
async function resetTopic({ drawHistoryLine }: AskWindowProps): Promise<void> {
  const { isAiMode, personalityDetail } = useAiCharacterStore.getState()
  if (isAiMode) {
    popups.modal.confirm({
      title: `将重置您与${firstText(personalityDetail.agent_name)}的所有记忆，下次对话你们将重新认识，确认吗?`,
      okText: '确定',
      cancelText: '取消',
      onOk: () => drawHistoryLine?.(),
    })
    return
  }
  const botId = getDefaultStore().get(currentBotId)
  // Taken before the wait below, so the same draft is cleared even if another conversation is
  // opened meanwhile.
  const draft = openDraft()
  clearRecommendQlist()
  await drawHistoryLine?.()
  draft.pictures.clear()
  if (!botId) {
    draft.files.removeAll()
    chatTypeAtom.setIn(draft.chatId, { initType: null, type: null })
  } else if (useBotStore.getState().botDetailInfo?.version === 2) {
    // A failure is only logged, because the new topic has already begun.
    await clearParameter(botId).catch((error: unknown) => console.warn('The agent keeps what it has collected', error))
  }
}
