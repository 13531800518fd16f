import { getDefaultStore } from 'jotai'
import { isChatAnswerLoading } from '../conversation'
import { useChatStreamPhaseStore } from '../conversation'
import { useTaskHelperStore } from '../work'
import { answerComplete, answerLoad, currentChatId } from '../conversationList'
import { popups } from '../shell/popups'

/** Stands in front of every switch to another conversation: true, with a word to the user, while an answer runs. */
export function refuseWhileAnswering(): boolean {
  const { get } = getDefaultStore()
  const { chatId, protocol, phase } = useChatStreamPhaseStore.getState()
  const isAnswering =
    useTaskHelperStore.getState().isAnswering ||
    isChatAnswerLoading({
      answerLoading: get(answerLoad),
      answerCompleted: get(answerComplete),
      currentChatId: String(get(currentChatId)),
      runtimeChatId: chatId,
      protocol,
      phase,
    })
  if (isAnswering) void popups.message.warning('请先停止当前回复，再切换任务')
  return isAnswering
}
