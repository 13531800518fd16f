import { getDefaultStore } from 'jotai'
import { isChatAnswerLoading } from '../chat/stream/answerLoading'
import { useChatStreamPhaseStore } from '../chat/stream/phaseStore'
import { useTaskHelperStore } from '../work/taskHelperStore'
import { answerComplete, answerLoad, currentChatId } from '../shell/atoms'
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
