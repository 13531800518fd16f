import { getDefaultStore } from 'jotai'
import { type ChatRecord, curDialogRound, isBusy } from '../conversation'
import { restartDialog } from '../conversationList'
import { pictureBookLoadingAtom } from '../plugins'
import { popups } from '../shell/popups'
import { tellFailure } from '../shell/tellFailure'
import type { ChatPage } from './ChatPage'
import { localeConfig } from '../shell/texts'
import { persistedLocale } from '../shell/texts/locale'

const asDivider = <R extends ChatRecord | null | undefined>(record: R): R =>
  record ? { ...record, needDraw: true } : record

/** Begins a new topic in the conversation: what was said before doesn't count for the next answer. */
export async function drawHistoryLine(page: ChatPage): Promise<void> {
  const { session } = page
  const { get, set } = getDefaultStore()
  if (get(pictureBookLoadingAtom) || (isBusy(session.state) && !session.state.pending)) {
    void popups.message.warning(localeConfig[persistedLocale].talkingTip)
    return
  }
  const { chatId, trees, turns, mergedList } = session.state
  const last = trees.at(-1)
  const isEmpty = !last || (last.historyList.length === 0 && turns.length === 0)
  if (!chatId || isEmpty || mergedList.length + turns.length === 0) return
  try {
    const created = await restartDialog(chatId)
    if (chatId !== session.state.chatId) return
    session.update((state) => {
      const newest = state.turns.at(-1)
      const response = asDivider(newest?.response)
      return {
        mergedList: state.mergedList.map((record, index) => (index === 0 ? asDivider(record) : record)),
        turns: newest && response ? state.turns.with(-1, { ...newest, response }) : state.turns,
        trees: created ? [...state.trees, { chatId: created.id, historyList: [] }] : state.trees,
      }
    })
    set(curDialogRound, 0)
  } catch (error) {
    tellFailure(error, '对话创建失败，请再试一次')
  }
}
