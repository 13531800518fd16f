import { getDefaultStore } from 'jotai'
import {
  type DialogTreeItem,
  findChatHistoryDetail,
  isBusy,
  isReconnectAllowed,
  loadHistory,
  mergeChatList,
  showStored,
  useChatStreamPhaseStore,
  WHOLE_CONVERSATION,
  enabledPluginIds,
} from '../../conversation'
import { dialogListAtom, mixedChatListAtom, onceIdle } from '../../conversationList'
import { getDesktopBusinessClientType } from '../../shell/statistics'
import type { ChatPage } from '../ChatPage'
import { greetAiCharacter } from '../companion'
import { requestHeaders } from '../request/prepareRequest'
import { recoverDeepReport } from './recoverDeepReport'
import { restoreFiles } from './restoreFiles'

/** Between looks for an answer that is still being given. */
const TRY_MS = 3000
const MOST_TRIES = 40

const failure = { loading: false, failed: true, error: '历史对话加载失败，请重试' }

/** Loads the open conversation, and returns to its answer if one is still being given. True when it is shown. */
export async function getHistory(page: ChatPage): Promise<boolean> {
  const { session } = page
  if (!session.state.chatId) return false
  const { loads } = page
  session.update((state) => ({ history: { ...state.history, loading: true } }))
  try {
    if (!(await readHistory(page))) return false
    session.update({ history: { loading: false, failed: false, error: '' } })
    void reconnectAnswerStream(page)
    awaitOlderAnswer(page)
    void greetAiCharacter(page)
    recoverDeepReport(page, () => readHistory(page)).catch((error: unknown) =>
      console.warn('A report was not taken up again', error),
    )
    return true
  } catch (error) {
    // another one may have begun meanwhile
    if (page.loads !== loads + 1) return false
    console.warn('The conversation was not loaded', error)
    session.update({ history: failure })
    return false
  }
}

/** Another window has got an answer in the open conversation. */
export function showNewest(page: ChatPage): void {
  const { chatId, history } = page.session.state
  if (isBusy(page.session.state) || history.loading) return
  readHistory(page).then(
    (isShown) => {
      // something was asked here meanwhile
      if (!isShown && chatId === page.session.state.chatId) onceIdle(() => showNewest(page))
    },
    (error: unknown) => console.warn('The newest answer was not loaded', error),
  )
}

/** Shows the open conversation as the service has it. False: another load or another conversation made this one void. */
async function readHistory(page: ChatPage): Promise<boolean> {
  const { session } = page
  const { chatId } = session.state
  const turn = ++page.loads
  const trees = await loadHistory(chatId)
  if (turn !== page.loads) return false
  if (!trees) throw new Error('The service has no such conversation')
  showHistory(page, trees)
  return true
}

function showHistory(page: ChatPage, trees: DialogTreeItem[]): void {
  const loaded = showStored(page.session, trees)
  restoreFiles(page.session.state)
  getDefaultStore().set(enabledPluginIds, trees[0]?.enabledPluginIds ?? '')
  if (loaded === 1) void page.refreshList()
}

/**
 * Nobody can return to a running answer of the older protocol, but once it is whole the conversation has it. Until then
 * its question stands alone.
 */
function awaitOlderAnswer(page: ChatPage, tries = 0): void {
  const { loads, session } = page
  if (tries === MOST_TRIES || session.state.mergedList[0]?.origin !== 'req') return
  setTimeout(() => {
    if (loads !== page.loads || isBusy(session.state)) return
    readHistory(page).then(
      (isShown) => isShown && awaitOlderAnswer(page, tries + 1),
      (error: unknown) => console.warn('An answer was not looked for again', error),
    )
  }, TRY_MS)
}

/**
 * The connection broke in the middle of an answer of the older protocol. The service goes on with it: what has come
 * stays on the screen until the answer is whole, or a report can be followed again.
 */
export async function awaitCutAnswer(page: ChatPage): Promise<void> {
  const { loads, session } = page
  const [cut, ...before] = session.state.mergedList
  const known = new Set(before.map(({ sid }) => sid))
  for (let tries = 0; tries < MOST_TRIES; tries++) {
    if (tries > 0) await new Promise((resolve) => setTimeout(resolve, TRY_MS))
    if (loads !== page.loads || isBusy(session.state)) return
    try {
      if (cut?.protocolType === 1 && (await recoverDeepReport(page, () => readHistory(page)))) return
      const trees = await loadHistory(session.state.chatId)
      if (loads !== page.loads || isBusy(session.state)) return
      const newest = trees && mergeChatList({ trees, mergedList: [] }, trees, WHOLE_CONVERSATION)?.mergedList[0]
      if (newest?.origin !== 'resp' || !newest.sid || known.has(newest.sid)) continue
      session.update({ mergedList: before })
      return showHistory(page, trees!)
    } catch (error) {
      console.warn('A cut answer was not found again', error)
    }
  }
}

async function reconnectAnswerStream(page: ChatPage): Promise<void> {
  const { conversation, session } = page
  const { get } = getDefaultStore()
  const { chatId, trees } = session.state
  const { chatId: runtimeChatId, phase } = useChatStreamPhaseStore.getState()
  const running = trees.findLast(({ newHistory }) => newHistory?.chatting) ?? trees[0]
  const detail = findChatHistoryDetail(chatId, get(dialogListAtom), get(mixedChatListAtom), running)
  if (!isReconnectAllowed({ chatId, conversation: detail, runtimeChatId, phase })) return
  try {
    await conversation.returnToAnswer(
      async () => requestHeaders(await getDesktopBusinessClientType()),
      () => readHistory(page),
    )
  } catch (error) {
    console.warn('The running answer was not found again', error)
    session.update({ history: failure })
  }
}
